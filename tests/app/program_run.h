#pragma once

#include <sys/wait.h>

#include <cstdio>
#include <filesystem>
#include <string>

#include "tests/folders.h"

// How a run of the program has ended, and all that it wrote.
struct ProgramResult {
    int code;  // -1: by a signal
    std::string output;
};

// Runs the program through the shell, as a person would.
inline ProgramResult RunProgram(const std::filesystem::path& home, const std::string& options,
                                const std::string& variables = "") {
    const std::string command =
        variables + " \"" BUILD_DIR "/game\" --home \"" + home.string() + "\" " + options + " 2>&1";
    FILE* pipe = popen(command.c_str(), "r");
    std::string output;
    char bytes[4096];
    for (size_t got; (got = fread(bytes, 1, sizeof bytes, pipe)) > 0;) {
        output.append(bytes, got);
    }
    const int status = pclose(pipe);
    return {WIFEXITED(status) ? WEXITSTATUS(status) : -1, output};
}
