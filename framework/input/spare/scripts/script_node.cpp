#include "framework/input/spare/scripts/script_node.h"

#include <ranges>
#include <stdexcept>
#include <utility>

#include "framework/data/codec/data_format_exception.h"
#include "framework/data/codec/typed_serializer.h"
#include "framework/input/spare/scripts/type_code_table.h"

namespace heron {

// --- ScriptPlacement ---

void ScriptPlacement::Reset() {
    const bool wasActive = active;
    *this = {};
    active = wasActive;
}

void ScriptPlacement::Write(OutputStream& out) const {
    position.Write(out);
    for (const int32_t number : {a, b, c, d}) {
        BinarySerializer::WriteInt32(out, number);
    }
    TypedSerializer::WriteArray(out, list);
    BinarySerializer::WriteBool(out, active);
}

void ScriptPlacement::Read(InputStream& in) {
    position = Vec3::Read(in);
    for (int32_t* number : {&a, &b, &c, &d}) {
        *number = BinarySerializer::ReadInt32(in);
    }
    TypedSerializer::ReadArray(in, list);
    active = BinarySerializer::ReadBool(in);
}

// --- NodeContext ---

void NodeContext::Init(int32_t nodeFrame) {
    frame = remaining = nodeFrame;
    consumed = 0;
}

bool NodeContext::Consume(int32_t frames) {
    previous = remaining;
    remaining -= frames;
    consumed += frames;
    return frames == 0 ? previous == 0 : previous >= 0 && previous < frames;
}

// --- ScriptNode ---

namespace {

// What a node holds itself. Its followers come next, and behind all of them the rest of each.
void WriteStart(OutputStream& out, const ScriptNode& node) {
    BinarySerializer::WriteInt32(out, node.action);
    BinarySerializer::WriteInt32(out, node.frame);
    for (const ScriptNode::Values& values : node.values) {
        TypedSerializer::WriteArray(out, values);
    }
    BinarySerializer::WriteBool(out, node.handler != nullptr);
    if (node.handler) {
        BinarySerializer::WriteInt32(out, TypeCodeTable::CodeOf(*node.handler));
        BinarySerializer::WriteSerializable(out, node.handler.get());
    }
}

std::shared_ptr<ScriptNode> ReadStart(InputStream& in) {
    const int32_t action = BinarySerializer::ReadInt32(in);
    const auto node = std::make_shared<ScriptNode>(action);
    node->frame = BinarySerializer::ReadInt32(in);
    for (ScriptNode::Values& values : node->values) {
        TypedSerializer::ReadArray(in, values);
    }
    if (BinarySerializer::ReadBool(in)) {
        node->handler = TypeCodeTable::Make(BinarySerializer::ReadInt32(in));
        BinarySerializer::ReadSerializable(in, *node->handler);
    }
    return node;
}

void WriteChain(OutputStream& out, const ScriptNode& first, int level) {
    if (level > ScriptNode::MostLevels) {
        throw std::invalid_argument("a script has too many levels to be stored");
    }
    std::vector<const ScriptNode*> chain;
    for (const ScriptNode* node = &first; node; node = node->next.get()) {
        chain.push_back(node);
        WriteStart(out, *node);
        BinarySerializer::WriteBool(out, node->next != nullptr);
    }
    for (const ScriptNode* node : std::views::reverse(chain)) {
        BinarySerializer::WriteInt32(out, static_cast<int32_t>(node->children.size()));
        for (const auto& child : node->children) {
            WriteChain(out, *child, level + 1);
        }
        BinarySerializer::WriteBool(out, node->placement.has_value());
        if (node->placement) {
            node->placement->Write(out);
        }
    }
}

std::shared_ptr<ScriptNode> ReadChain(InputStream& in, int level) {
    if (level > ScriptNode::MostLevels) {
        throw DataFormatException("a stored script has too many levels");
    }
    std::vector<std::shared_ptr<ScriptNode>> chain;
    do {
        chain.push_back(ReadStart(in));
        if (chain.size() > 1) {
            chain[chain.size() - 2]->next = chain.back();
        }
    } while (BinarySerializer::ReadBool(in));
    for (const auto& node : std::views::reverse(chain)) {
        const int32_t count = BinarySerializer::ReadInt32(in);
        if (count < 0) {
            throw DataFormatException("a stored script has " + std::to_string(count) + " children");
        }
        for (int32_t i = 0; i < count; i++) {
            node->children.push_back(ReadChain(in, level + 1));
        }
        if (BinarySerializer::ReadBool(in)) {
            node->placement.emplace().Read(in);
        }
    }
    return chain.front();
}

}  // namespace

ScriptNode::ScriptNode(int32_t itsAction, std::array<Values, 4> itsValues,
                       std::shared_ptr<ISerializable> itsHandler)
    : action(itsAction), values(std::move(itsValues)), handler(std::move(itsHandler)) {}

// One by one: a long chain that goes at once would overflow the stack.
ScriptNode::~ScriptNode() {
    std::shared_ptr<ScriptNode> rest = std::move(next);
    while (rest && rest.use_count() == 1) {
        rest = std::move(rest->next);
    }
}

void ScriptNode::Write(OutputStream& out) const {
    WriteChain(out, *this, 1);
}

std::shared_ptr<ScriptNode> ScriptNode::Read(InputStream& in) {
    return ReadChain(in, 1);
}

std::string ScriptNode::ToString() const {
    return "action " + std::to_string(action) + " of ScriptNode";
}

}  // namespace heron
