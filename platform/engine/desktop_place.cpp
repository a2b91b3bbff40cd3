#include "platform/engine/desktop_place.h"

#include <algorithm>
#include <exception>
#include <sstream>
#include <string>

#include "framework/core/bytes/read_file.h"
#include "framework/core/bytes/whole_file.h"
#include "framework/core/program/folders.h"
#include "framework/core/program/log.h"

namespace engine {

namespace {

std::string FileName() {
    return heron::Folders::Current().config + "/window";
}

}  // namespace

std::optional<DesktopPlace> DesktopPlace::Load() {
    std::istringstream in(heron::ReadFileAtOnce(FileName()).value_or(""));
    DesktopPlace place;
    int extent = 0;
    in >> place.x >> place.y >> place.width >> place.height >> extent;
    if (!in || std::min(place.width, place.height) < LeastSide || extent < Window ||
        extent > Screen) {
        return std::nullopt;
    }
    place.extent = static_cast<Extent>(extent);
    return place;
}

void DesktopPlace::Save() const {
    if (heron::Folders::Current().config.empty()) {
        return;
    }
    std::ostringstream out;
    out << x << ' ' << y << ' ' << width << ' ' << height << ' ' << extent << '\n';
    try {
        heron::WholeFile::Write(FileName(), heron::AsBytes(out.str()));
    } catch (const std::exception& error) {
        heron::Log(error.what());
    }
}

}  // namespace engine
