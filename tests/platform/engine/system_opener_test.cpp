#include "platform/engine/system_opener.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <string>
#include <thread>

#include "tests/support/temp_folder.h"

namespace engine {

namespace {

namespace fs = std::filesystem;

TEST(SystemOpener, HandsWebAddressesToTheDesktopAsOneArgument) {
    // A stand-in for the desktop's opener writes down what it gets.
    const TempFolder temporary;
    const fs::path folder = temporary.path;
    const fs::path note = folder / "note";
    std::ofstream(folder / "xdg-open") << "#!/bin/sh\nprintf '%s|' \"$@\" > " << note << ".new\n"
                                       << "mv " << note << ".new " << note << "\n";
    fs::permissions(folder / "xdg-open", fs::perms::owner_all);
    const std::string path = std::getenv("PATH");
    setenv("PATH", (folder.string() + ":" + path).c_str(), 1);

    const std::string address = "HTTPS://example.org/?a=$(touch%20x);b&c='d'";
    SystemOpener::ForgetOpened();
    EXPECT_TRUE(SystemOpener::Open(address));
    for (int tries = 0; tries < 500 && !fs::exists(note); ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    std::ofstream(folder / "xdg-open") << "#!/bin/sh\nexit 3\n";  // there is no browser
    bool hasGivenUp = false;
    SystemOpener::gaveUp = [&] { hasGivenUp = true; };
    EXPECT_TRUE(SystemOpener::Open(address));
    for (int tries = 0; tries < 500 && !hasGivenUp; ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        SystemOpener::Step();
    }
    SystemOpener::gaveUp = nullptr;
    EXPECT_TRUE(hasGivenUp);
    setenv("PATH", (folder / "empty").c_str(), 1);
    EXPECT_FALSE(SystemOpener::Open(address));
    setenv("PATH", path.c_str(), 1);
    std::string got;
    std::getline(std::ifstream(note), got);
    EXPECT_EQ(got, address + "|");

    EXPECT_TRUE(SystemOpener::Open("app-settings:"));  // recorded only
    SystemOpener::openAddresses = false;
    SystemOpener::Open("http://example.org/");
    SystemOpener::openAddresses = true;
    EXPECT_EQ(SystemOpener::Opened(),
              (std::vector<std::string>{address, address, address,
                                        "app-settings:", "http://example.org/"}));
}

TEST(SystemOpener, RefusesUnsoundAddresses) {
    SystemOpener::ForgetOpened();
    for (const std::string& address :
         {std::string("http://a b"), std::string("http://a\n"), std::string("http://\xc3\xa4"),
          std::string("http://\x7f"), "http://" + std::string(2042, 'a')}) {
        EXPECT_THROW(SystemOpener::Open(address), std::invalid_argument) << address;
    }
    EXPECT_TRUE(SystemOpener::Opened().empty());
}

}  // namespace

}  // namespace engine
