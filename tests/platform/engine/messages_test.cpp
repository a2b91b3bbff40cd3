#include "platform/engine/messages.h"

#include <gtest/gtest.h>

#include <string>

namespace engine {

namespace {

TEST(Messages, ArriveNextFrameInOrderAtTheObjectThatBoreTheNameThen) {
    std::string got;
    const auto methods = [&](const std::string& mark) {
        return MessageMethods{{"Close", [&got, mark](const std::string& text) {
                                   got += mark + text + " ";
                                   if (text == "again") {
                                       SendObjectMessage("Box", "Close", "late");
                                   }
                               }}};
    };
    MessageHandle first = RegisterObject("Box", methods("a:"));
    SendObjectMessage("Box", "Close", "1");
    MessageHandle second = RegisterObject("Box", methods("b:"));
    SendObjectMessage("Box", "Close", "again");
    SendObjectMessage("Box", "Open", "no such method");
    SendObjectMessage("Bag", "Close", "no such object");
    EXPECT_EQ(got, "");
    DeliverMessages();
    EXPECT_EQ(got, "a:1 b:again ");
    DeliverMessages();
    EXPECT_EQ(got, "a:1 b:again b:late ");

    // The message of an object that has gone does not go to its namesake.
    SendObjectMessage("Box", "Close", "lost");
    second.reset();
    DeliverMessages();
    EXPECT_EQ(got, "a:1 b:again b:late ");
    SendObjectMessage("Box", "Close", "2");
    DeliverMessages();
    EXPECT_EQ(got, "a:1 b:again b:late a:2 ");
}

}  // namespace

}  // namespace engine
