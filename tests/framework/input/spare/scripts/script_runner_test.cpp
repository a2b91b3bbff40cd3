#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

#include "framework/core/bytes/byte_reader.h"
#include "framework/core/bytes/byte_writer.h"
#include "framework/data/codec/binary_serializer.h"
#include "framework/data/codec/data_format_exception.h"
#include "framework/input/spare/scripts/script_runner.h"
#include "framework/input/spare/scripts/type_code_table.h"

namespace heron {
namespace {

using Node = std::shared_ptr<ScriptNode>;

Node MakeNode(int32_t action) {
    return std::make_shared<ScriptNode>(action);
}

// Logs each action with its frame, and does action n for n frames.
struct Player : ScriptRunner {
    Player()
        : ScriptRunner([this](ScriptRunner&, ScriptNode& node) {
              log += std::to_string(node.action) + "." + std::to_string(node.frame) + " ";
              return node.frame + 1 >= node.action;
          }) {}

    std::string RunAll() {
        log.clear();
        for (int i = 0; i < 20 && !IsEmpty(); ++i) {
            Run();
            log += "| ";
        }
        return log;
    }
    std::string log;
};

TEST(ScriptRunner, NodesFollowOneAnotherWithinAFrame) {
    Player player;
    for (const int32_t action : {3, 1, 2}) {
        player.Append(MakeNode(action));
    }
    EXPECT_EQ(player.RunAll(), "3.0 | 3.1 | 3.2 1.0 2.0 | 2.1 | ");

    ScriptRunner idle;
    for (int i = 0; i < 3; ++i) {
        idle.Append(MakeNode(i == 1 ? 7 : ScriptNode::NoAction));
    }
    EXPECT_EQ(idle.Count(), 3);
    idle.Run();
    EXPECT_TRUE(idle.IsEmpty());
}

TEST(ScriptRunner, GroupsRunBesideTheirNode) {
    Player player;
    player.Append(MakeNode(2));
    player.BeginGroup();
    player.Append(MakeNode(1));
    player.Append(MakeNode(3));
    player.EndGroup();
    player.Append(MakeNode(1));
    EXPECT_EQ(player.Find(3)->action, 3);
    EXPECT_EQ(player.Find(9), nullptr);
    EXPECT_EQ(player.RunAll(), "1.0 3.0 2.0 | 3.1 2.1 | 3.2 1.0 | ");

    player.BeginGroup();  // without a node to run beside
    player.Append(MakeNode(1));
    EXPECT_EQ(player.RunAll(), "1.0 | ");
}

TEST(ScriptRunner, NothingIsLostThatAHandlerAdds) {
    ScriptRunner runner;
    std::string log;
    runner.SetHandler([&](ScriptRunner&, ScriptNode& node) {
        log += std::to_string(node.action);
        if (node.action == 1) {
            runner.insertAtFront = true;
            runner.Append(MakeNode(2));
            runner.Append(MakeNode(3));
        }
        return true;
    });
    runner.Append(MakeNode(1));
    runner.Append(MakeNode(4));
    runner.Run();
    EXPECT_EQ(log, "1234");

    // The node that was added last has run already, the one before it has not.
    runner.SetHandler([&](ScriptRunner&, ScriptNode& node) { return node.action == 5; });
    runner.Append(MakeNode(6));
    runner.insertAtFront = true;
    runner.Append(MakeNode(5));
    runner.Run();
    runner.Append(MakeNode(7));
    EXPECT_NE(runner.Find(7), nullptr);
}

TEST(ScriptRunner, AFailureReachesTheCallerAndTheScriptGoesOn) {
    ScriptRunner runner([](ScriptRunner& self, ScriptNode& node) {
        EXPECT_EQ(self.Current().get(), &node);
        if (node.frame == 0) {
            throw std::runtime_error("no such figure");
        }
        return true;
    });
    runner.Append(MakeNode(1));
    EXPECT_THROW(runner.Run(), std::runtime_error);
    EXPECT_EQ(runner.Current(), nullptr);
    runner.Run();
    EXPECT_TRUE(runner.IsEmpty());
}

TEST(ScriptRunner, AContextDividesTheFrames) {
    std::string segments;
    ScriptRunner runner([&](ScriptRunner&, ScriptNode& node) {
        const bool first = node.context.Consume(3);
        const bool second = node.context.Consume(2);
        EXPECT_EQ(node.context.IsOver(), node.frame >= 5);
        const bool end = node.context.Consume(0);
        segments += first ? 'a' : second ? 'b' : end ? 'e' : '-';
        return node.frame == 6;
    });
    runner.Append(MakeNode(1));
    for (int i = 0; i < 7; ++i) {
        runner.Run();
    }
    EXPECT_EQ(segments, "aaabbe-");
}

struct Figure : ISerializable {
    int32_t number = 0;
    void Write(OutputStream& out) const override { BinarySerializer::WriteInt32(out, number); }
    void Read(InputStream& in) override { number = BinarySerializer::ReadInt32(in); }
};
struct Stranger : Figure {};

Bytes Store(const ScriptRunner& runner) {
    ByteWriter out;
    runner.WriteRoot(out);
    return out.ToArray();
}

TEST(ScriptRunner, IsStoredAndReadBack) {
    TypeCodeTable::Add<Figure>(12);
    EXPECT_THROW(TypeCodeTable::Add<Stranger>(12), std::invalid_argument);

    const auto figure = std::make_shared<Figure>();
    figure->number = 99;
    ScriptRunner runner;
    const std::array<ScriptNode::Values, 4> values{
        {{{1, 2}}, std::nullopt, std::vector<int32_t>(), {{-3}}}};
    runner.Append(std::make_shared<ScriptNode>(5, values, figure));
    runner.BeginGroup();
    runner.Append(MakeNode(6));
    runner.EndGroup();
    runner.Append(MakeNode(7));
    ScriptPlacement& placement = runner.Find(7)->placement.emplace();
    placement.position = {1, 2, 3};
    placement.b = 4;
    placement.list = {{8, 9}};
    placement.active = true;

    const Bytes stored = Store(runner);
    ScriptRunner copy;
    ByteReader in(stored);
    copy.ReadRoot(in);
    EXPECT_EQ(in.Available(), 0);
    EXPECT_EQ(Store(copy), stored);
    const Node head = copy.Find(5);
    EXPECT_EQ(head->values[0], ScriptNode::Values({1, 2}));
    EXPECT_EQ(head->values[1], std::nullopt);
    EXPECT_EQ(dynamic_cast<Figure&>(*head->handler).number, 99);
    EXPECT_EQ(head->children.at(0)->next->action, 6);
    EXPECT_EQ(head->next->placement->list, placement.list);
    EXPECT_EQ(head->next->placement->position, placement.position);

    // Data that end early or name an unknown type change nothing.
    for (size_t length = 0; length < stored.size(); ++length) {
        ByteReader half(ByteView(stored).first(length));
        EXPECT_THROW(copy.ReadRoot(half), std::runtime_error) << length;
    }
    EXPECT_EQ(Store(copy), stored);
    runner.Find(5)->handler = std::make_shared<Stranger>();
    EXPECT_THROW(Store(runner), std::invalid_argument);
}

TEST(ScriptRunner, TheStoredFormOfANode) {
    ScriptRunner runner;
    EXPECT_EQ(Store(runner), Bytes{0});
    runner.Append(
        std::make_shared<ScriptNode>(2, std::array<ScriptNode::Values, 4>{{{{258}}, {}, {}, {}}}));
    const Bytes expected{1,                                       // there is a root
                         0,   0,   0,   2,   255, 255, 255, 255,  // action, frame
                         0,   0,   0,   1,   0,   0,   1,   2,    // one value
                         255, 255, 255, 255, 255, 255, 255, 255,  // no others
                         255, 255, 255, 255, 0,   0,   0,   0,
                         0,   0,   0};  // handler, next, children, place
    EXPECT_EQ(Store(runner), expected);
}

TEST(ScriptRunner, LongChainsAreFineAndDeepTreesAreRefused) {
    ScriptRunner runner;
    for (int i = 0; i < 200000; ++i) {
        runner.Append(MakeNode(1));
    }
    ScriptRunner copy;
    ByteReader in(Store(runner));
    copy.ReadRoot(in);
    EXPECT_EQ(copy.Count(), 200000);

    ScriptRunner deep;
    for (int i = 0; i < ScriptNode::MostLevels; ++i) {
        deep.BeginGroup();
    }
    EXPECT_THROW(Store(deep), std::invalid_argument);

    // A node that claims to have a child, which claims the same, and so on.
    const Bytes level{0,   0,   0,   1,   0,   0,   0,   0,   255, 255, 255, 255, 255, 255, 255,
                      255, 255, 255, 255, 255, 255, 255, 255, 255, 0,   0,   0,   0,   0,   1};
    Bytes endless{1};
    for (int i = 0; i < 100000; ++i) {
        endless.insert(endless.end(), level.begin(), level.end());
    }
    ByteReader hostile(endless);
    EXPECT_THROW(copy.ReadRoot(hostile), DataFormatException);
}

}  // namespace
}  // namespace heron
