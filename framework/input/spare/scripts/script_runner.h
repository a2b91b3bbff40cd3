#pragma once

#include <any>
#include <functional>
#include <memory>
#include <vector>

#include "framework/input/spare/scripts/script_node.h"

namespace heron {

// Plays a script, a frame with each Run. The nodes of its chain come one after the other; the
// children of a node run all at once beside it. A node gives way to the next one when its action
// and all its children are done, still in the same frame.
class ScriptRunner {
  public:
    // Does the action of a node for one frame; true when the action is done. It may add nodes.
    // Without a handler every action is done at once.
    using NodeHandler = std::function<bool(ScriptRunner& runner, ScriptNode& node)>;

    explicit ScriptRunner(NodeHandler itsHandler = {}) : handler(std::move(itsHandler)) {}
    virtual ~ScriptRunner() = default;
    ScriptRunner(const ScriptRunner&) = delete;
    ScriptRunner& operator=(const ScriptRunner&) = delete;

    void SetHandler(NodeHandler newHandler) { handler = std::move(newHandler); }

    // What a handler throws is logged and reaches the caller; the next Run goes on.
    void Run(const std::any& arguments = {});

    // --- The script ---

    bool IsEmpty() const { return head == nullptr; }
    int Count() const;  // nodes in the chain
    int32_t HeadAction() const { return head ? head->action : ScriptNode::NoAction; }
    std::shared_ptr<ScriptNode> Current() const { return current; }  // whose action is being done
    // The first node with this action, each before its children and these before what follows.
    std::shared_ptr<ScriptNode> Find(int32_t action) const;

    void WriteRoot(OutputStream& out) const;
    void ReadRoot(InputStream& in);  // an error leaves the script as it was

    // --- Building it ---

    // Behind the node that was added last. With `insertAtFront`, which then ends, before all.
    void Append(std::shared_ptr<ScriptNode> node);
    bool insertAtFront = false;

    // What is added until EndGroup runs beside the node that was added last. Groups nest.
    void BeginGroup();
    void EndGroup();
    std::shared_ptr<ScriptNode> LastNode() const { return last; }

  protected:
    virtual void OnBegin(const std::any&) {}  // before the nodes of a frame
    virtual void OnEnd() {}                   // and after them
    virtual void SetRoot(std::shared_ptr<ScriptNode> root) { head = std::move(root); }

  private:
    bool Step(const std::shared_ptr<ScriptNode>& node);
    void DoAction(const std::shared_ptr<ScriptNode>& node);
    void Forget(const std::shared_ptr<ScriptNode>& node);

    NodeHandler handler;
    std::shared_ptr<ScriptNode> head;
    std::shared_ptr<ScriptNode> current;
    std::shared_ptr<ScriptNode> last;
    std::vector<std::shared_ptr<ScriptNode>> groupStack;
};

}  // namespace heron
