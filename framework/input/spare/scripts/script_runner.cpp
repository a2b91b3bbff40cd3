/*
 * Plays a tree of script nodes one frame at a time and lets it grow while it plays. Run takes the
 * head of the chain through Step, which first steps the children and then gives the node's own
 * action to the handler by way of DoAction. Nodes that are done are unlinked, and Forget clears
 * them from the places that tell Append and the group methods where to build on. A handler may
 * call these building methods in the middle of a frame, so the playing code holds its own pointers
 * to the nodes it works on.
 */
#include "framework/input/spare/scripts/script_runner.h"

#include <algorithm>
#include <exception>
#include <string>
#include <utility>

#include "framework/core/program/debug_log.h"
#include "framework/data/codec/binary_serializer.h"

namespace heron {

namespace {

std::shared_ptr<ScriptNode> FindIn(std::shared_ptr<ScriptNode> node, int32_t action) {
    for (; node; node = node->next) {
        if (node->action == action) {
            return node;
        }
        for (const auto& child : node->children) {
            if (auto found = FindIn(child, action)) {
                return found;
            }
        }
    }
    return nullptr;
}

// Yields the address of the empty pointer that ends the chain, not the last node, so that a caller
// can fill it even when the chain has no node.
std::shared_ptr<ScriptNode>* EndOf(std::shared_ptr<ScriptNode>* link) {
    while (*link) {
        link = &(*link)->next;
    }
    return link;
}

}  // namespace

// --- Playing ---

void ScriptRunner::Run(const std::any& arguments) {
    if (!head) {
        return;
    }
    OnBegin(arguments);
    while (head) {
        const std::shared_ptr<ScriptNode> node = head;
        if (!Step(node)) {
            break;
        }
        // Its handler may have put others before it.
        std::shared_ptr<ScriptNode>* link = &head;
        while (*link && *link != node) {
            link = &(*link)->next;
        }
        // When the handler has read in another script, the node is no longer found here; nothing
        // is unlinked then, and the loop goes on with the present head.
        if (*link) {
            *link = node->next;
        }
        Forget(node);
    }
    OnEnd();
}

bool ScriptRunner::Step(const std::shared_ptr<ScriptNode>& node) {
    auto& children = node->children;
    for (size_t i = 0; i < children.size();) {
        const std::shared_ptr<ScriptNode> child = children[i];
        if (!Step(child)) {
            i++;
            continue;
        }
        // The successor takes over the slot while i stays, so it has its first frame within this
        // same one.
        if (child->next) {
            children[i] = child->next;
        } else {
            children.erase(children.begin() + static_cast<std::ptrdiff_t>(i));
        }
        Forget(child);
    }
    if (node->action != ScriptNode::NoAction) {
        DoAction(node);
    }
    return node->action == ScriptNode::NoAction && children.empty();
}

void ScriptRunner::DoAction(const std::shared_ptr<ScriptNode>& node) {
    node->frame++;
    if (node->placement && node->placement->active) {
        node->placement->Reset();
    }
    if (!handler) {
        node->action = ScriptNode::NoAction;
        return;
    }
    const NodeHandler work = handler;  // which may set another one
    node->context.Init(node->frame);
    current = node;
    try {
        if (work(*this, *node)) {
            node->action = ScriptNode::NoAction;
        }
    } catch (const std::exception& error) {
        current = nullptr;
        DebugLog::Log("A script failed at " + node->ToString() + ": " + error.what());
        // The node stays in the script, so the next Run does its action again, with the next frame
        // number.
        throw;
    } catch (...) {
        current = nullptr;
        throw;
    }
    current = nullptr;
}

// The node has left the script: what is added behind it would never run.
void ScriptRunner::Forget(const std::shared_ptr<ScriptNode>& node) {
    if (last == node) {
        last = nullptr;
    }
    // Entries are emptied, not removed, so that each EndGroup still meets the entry of its own
    // BeginGroup.
    std::ranges::replace(groupStack, node, nullptr);
}

// --- The script ---

int ScriptRunner::Count() const {
    int count = 0;
    for (const ScriptNode* node = head.get(); node; node = node->next.get()) {
        count++;
    }
    return count;
}

std::shared_ptr<ScriptNode> ScriptRunner::Find(int32_t action) const {
    return FindIn(head, action);
}

void ScriptRunner::WriteRoot(OutputStream& out) const {
    BinarySerializer::WriteBool(out, head != nullptr);
    if (head) {
        head->Write(out);
    }
}

void ScriptRunner::ReadRoot(InputStream& in) {
    SetRoot(BinarySerializer::ReadBool(in) ? ScriptNode::Read(in) : nullptr);
    last = nullptr;
    groupStack.clear();
}

// --- Building ---

void ScriptRunner::Append(std::shared_ptr<ScriptNode> node) {
    const bool isFirst = std::exchange(insertAtFront, false);
    if (!head) {
        SetRoot(node);
    } else {
        std::shared_ptr<ScriptNode>* place = isFirst ? &head : last ? &last->next : EndOf(&head);
        // With a chain of A and B and `last` at A, a new N gives A, N, B. If N brings a chain of
        // its own, B goes behind the end of that.
        std::shared_ptr<ScriptNode> rest = std::exchange(*place, node);
        *EndOf(&node->next) = std::move(rest);
    }
    last = std::move(node);
}

void ScriptRunner::BeginGroup() {
    if (!last) {
        Append(std::make_shared<ScriptNode>());
    }
    groupStack.push_back(last);
    // This empty child only marks the place behind which Append puts the nodes of the group.
    // Having no action, it is done at once when Step comes to it.
    last = last->children.emplace_back(std::make_shared<ScriptNode>());
}

void ScriptRunner::EndGroup() {
    if (!groupStack.empty()) {
        last = std::move(groupStack.back());
        groupStack.pop_back();
    }
}

}  // namespace heron
