#pragma once

#include <filesystem>

#include "platform/engine/application.h"
#include "tests/support/temp_folder.h"

// A run without a window whose folders are empty.
class Home {
  public:
    Home() {
        engine::ApplicationSettings settings;
        settings.headless = true;
        settings.folders = {shipped, data, config, folder.path / "cache"};
        engine::Application::Start(settings);
    }
    ~Home() { engine::Application::Stop(); }

  private:
    TempFolder folder;

  public:
    const std::filesystem::path shipped = folder.path / "shipped";
    const std::filesystem::path data = folder.path / "data";
    const std::filesystem::path config = folder.path / "config";
};
