#include "bench/bench.h"

#include <cstdio>
#include <cstring>
#include <map>
#include <string>

namespace bench {

namespace {

std::map<std::string, void (*)()>& All() {
    static std::map<std::string, void (*)()> all;
    return all;
}

}  // namespace

Measurement::Measurement(const char* name, void (*run)()) {
    All()[name] = run;
}

void Print(const char* what, double value, const char* unit) {
    std::printf("  %-44s %10.2f %s\n", what, value, unit);
    std::fflush(stdout);
}

}  // namespace bench

int main(int count, char** arguments) {
    for (const auto& [name, run] : bench::All()) {
        if (count < 2 || name.find(arguments[1]) != std::string::npos) {
            std::printf("%s\n", name.c_str());
            run();
        }
    }
}
