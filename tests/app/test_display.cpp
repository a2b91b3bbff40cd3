#include "tests/app/test_display.h"

#include <X11/Xlib.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <stdexcept>
#include <thread>

TestDisplay::TestDisplay() {
    int ready[2];  // the server writes its number when one can connect
    if (pipe(ready) != 0) {
        throw std::runtime_error("there is no pipe");
    }
    server = fork();
    if (server == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        close(ready[0]);
        const std::string number = std::to_string(ready[1]);
        execlp("Xvfb", "Xvfb", "-displayfd", number.c_str(), "-screen", "0", "800x900x24",
               "-nolisten", "tcp", nullptr);
        _exit(127);
    }
    close(ready[1]);
    for (char c = 0; read(ready[0], &c, 1) == 1 && c != '\n';) {
        name += c;
    }
    close(ready[0]);
    if (name.empty()) {
        End();
        throw std::runtime_error("there is no Xvfb; ./check installs it");
    }
    name.insert(0, ":");
}

template <class Work>
void TestDisplay::ForWindows(Work work) const {
    Display* display = XOpenDisplay(name.c_str());
    Window root = 0, parent = 0;
    Window* windows = nullptr;
    unsigned count = 0;
    XQueryTree(display, DefaultRootWindow(display), &root, &parent, &windows, &count);
    for (unsigned i = 0; i < count; ++i) {
        work(display, windows[i]);
    }
    XFree(windows);
    XCloseDisplay(display);
}

void TestDisplay::CloseWindows() const {
    ForWindows([](Display* display, Window window) {
        XEvent event{};
        event.xclient.type = ClientMessage;
        event.xclient.window = window;
        event.xclient.message_type = XInternAtom(display, "WM_PROTOCOLS", False);
        event.xclient.format = 32;
        event.xclient.data.l[0] =
            static_cast<long>(XInternAtom(display, "WM_DELETE_WINDOW", False));
        XSendEvent(display, window, False, NoEventMask, &event);
    });
}

void TestDisplay::DestroyWindows() const {
    ForWindows([](Display* display, Window window) { XDestroyWindow(display, window); });
}

void TestDisplay::ResizeWindows(unsigned width, unsigned height) const {
    ForWindows(
        [&](Display* display, Window window) { XResizeWindow(display, window, width, height); });
}

void TestDisplay::MoveWindows(int x, int y) const {
    ForWindows([&](Display* display, Window window) { XMoveWindow(display, window, x, y); });
}

void TestDisplay::SetFrames(long left, long right, long top, long bottom) const {
    ForWindows([&](Display* display, Window window) {
        const long sides[] = {left, right, top, bottom};
        XChangeProperty(display, window, XInternAtom(display, "_NET_FRAME_EXTENTS", False), 6, 32,
                        PropModeReplace, reinterpret_cast<const unsigned char*>(sides), 4);
    });
}

void TestDisplay::PressButton(unsigned button, bool isDown) const {
    ForWindows([&](Display* display, Window window) {
        XEvent event{};
        event.xbutton.type = isDown ? ButtonPress : ButtonRelease;
        event.xbutton.window = window;
        event.xbutton.root = DefaultRootWindow(display);
        event.xbutton.same_screen = True;
        event.xbutton.button = button;
        XSendEvent(display, window, True, ButtonPressMask | ButtonReleaseMask, &event);
    });
}

void TestDisplay::PressKey(const char* key) const {
    ForWindows([&](Display* display, Window window) {
        XEvent event{};
        event.xkey.type = KeyPress;
        event.xkey.window = window;
        event.xkey.root = DefaultRootWindow(display);
        event.xkey.same_screen = True;
        event.xkey.keycode = XKeysymToKeycode(display, XStringToKeysym(key));
        XSendEvent(display, window, True, KeyPressMask, &event);
    });
}

void TestDisplay::TakeFocus() const {
    ForWindows([](Display* display, Window) {
        XSetInputFocus(display, PointerRoot, RevertToNone, CurrentTime);
    });
}

void TestDisplay::MissAWindow() const {
    Display* display = XOpenDisplay(name.c_str());
    XSelectInput(display, DefaultRootWindow(display), SubstructureRedirectMask);
    XSync(display, False);
    std::thread([display] {
        XEvent event;
        for (int wishes = 0; XNextEvent(display, &event) == 0;) {
            if (event.type == MapRequest && ++wishes > 1) {
                XMapWindow(display, event.xmaprequest.window);
            }
        }
    }).detach();
}

void TestDisplay::End() {
    if (server > 0) {
        kill(server, SIGTERM);
        waitpid(server, nullptr, 0);
        server = -1;
    }
}
