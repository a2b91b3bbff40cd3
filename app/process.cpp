#include "app/process.h"

#include <fcntl.h>
#include <unistd.h>

#include <csignal>

namespace heron {

void PrepareProcess() {
    int stream = 0;
    do {
        stream = open("/dev/null", O_RDWR);  // the lowest free number
    } while (stream >= 0 && stream <= STDERR_FILENO);
    if (stream >= 0) {
        close(stream);
    }

    // They are not ignored, since the programs that we start would inherit that.
    std::signal(SIGPIPE, [](int) {});
    std::signal(SIGXFSZ, [](int) {});
}

}  // namespace heron
