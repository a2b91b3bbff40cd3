#pragma once

#include <string>

#include "framework/core/program/framework_config.h"
#include "framework/data/text/text_service.h"
#include "framework/input/online/online_service.h"
#include "tests/game/screens/shop_fixture.h"
#include "tests/online/stand_in_server.h"

namespace heron {

// The settings name this server as long as this lives.
class KnownServer {
  public:
    explicit KnownServer(const std::string& address) {
        FrameworkConfig::serviceBaseUrl = address;
        FrameworkConfig::requestLimit = 1000;
        FrameworkConfig::requestDelay = 200;
    }
    ~KnownServer() {
        FrameworkConfig::serviceBaseUrl = "";
        FrameworkConfig::requestLimit = 60000;
        FrameworkConfig::requestDelay = 0;
    }
    KnownServer(const KnownServer&) = delete;
    KnownServer& operator=(const KnownServer&) = delete;
};

// A machine with the whole game and a server, which outlives it. A test can have several, one after
// the other.
class OnlineMachine : private KnownServer, public ShopTest {
  public:
    explicit OnlineMachine(const std::string& address) : KnownServer(address) {}

    void SpeakJapanese() {
        TextService::Select("builtin:0", {}, false);
        Reload();
    }

    using ShopTest::Context;
    using ShopTest::Down;
    using ShopTest::Frames;
    using ShopTest::Press;
    using ShopTest::Shoot;
    using ShopTest::Show;
    using ShopTest::Tap;
    using ShopTest::Up;
    using ShopTest::World;

    std::shared_ptr<Window> Top() const { return Context().stack.Top(); }

    // Plays on until `isReached`; false when that never happens.
    template <class Condition>
    static bool PlayUntil(Condition isReached) {
        for (int frame = 0; frame < 1000 && !isReached(); ++frame) {
            Frames(1);
        }
        return isReached();
    }

  private:
    void TestBody() override {}
};

}  // namespace heron
