#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/core/maths/vec3.h"
#include "framework/data/codec/serializable.h"

namespace heron {

// Where the thing stands that an action moves. What the numbers mean is up to the action.
struct ScriptPlacement {
    Vec3 position;
    int32_t a = -1, b = -1, c = -1, d = -1;
    std::optional<std::vector<int32_t>> list;
    bool active = false;  // is reset before each frame of its node

    void Reset();  // all but `active`

    void Write(OutputStream& out) const;
    void Read(InputStream& in);
};

// Counters that the actions of a script share.
struct ScriptCounters {
    int32_t first = 0, second = 0, third = 0;
    bool isSet = false;
    int32_t fourth = 0;
    bool isFourthSet = false;
};

// Divides the frames of a node into segments that follow one another:
//
//     if (node.context.Consume(10)) { ... }      // frames 0 to 9
//     else if (node.context.Consume(5)) { ... }  // frames 10 to 14
class NodeContext {
  public:
    void Init(int32_t nodeFrame);  // the runner does so before each frame

    bool Consume(int32_t frames);  // with 0: is this the first frame behind the last segment?
    int32_t Previous() const { return previous; }  // frames since the last segment began
    bool IsOver() const { return frame >= consumed; }

  private:
    int32_t frame = 0;
    int32_t remaining = 0;
    int32_t previous = 0;
    int32_t consumed = 0;
};

// One action of a script, with what comes after it and what runs beside it. A node lies in one
// place of one tree. See ScriptRunner.
struct ScriptNode {
    static constexpr int32_t NoAction = -1;
    using Values = std::optional<std::vector<int32_t>>;

    explicit ScriptNode(int32_t itsAction = NoAction, std::array<Values, 4> itsValues = {},
                        std::shared_ptr<ISerializable> itsHandler = nullptr);
    ~ScriptNode();
    ScriptNode(const ScriptNode&) = delete;
    ScriptNode& operator=(const ScriptNode&) = delete;

    int32_t action;      // NoAction: it has none, or is done
    int32_t frame = -1;  // 0 in the first one in which it runs
    std::array<Values, 4> values;
    std::shared_ptr<ISerializable> handler;  // what the action works on; see TypeCodeTable
    std::shared_ptr<ScriptNode> next;
    std::vector<std::shared_ptr<ScriptNode>> children;  // each the first one of a chain
    std::optional<ScriptPlacement> placement;
    NodeContext context;

    // With all that follows and all children, which may nest `MostLevels` deep: a deeper tree is
    // std::invalid_argument, and DataFormatException when it is read.
    static constexpr int MostLevels = 100;
    void Write(OutputStream& out) const;
    static std::shared_ptr<ScriptNode> Read(InputStream& in);

    std::string ToString() const;
};

}  // namespace heron
