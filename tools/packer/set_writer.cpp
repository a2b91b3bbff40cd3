/*
 * Collects the files of a set and writes them as one archive. Add notes each file in a section, a
 * list of slots and names, and keeps its content; AddImage and AddAnimation encode their data
 * first and use the lists that StartLists chose last. ToArchive puts the lists before the files.
 */
#include "tools/packer/set_writer.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>

namespace heron {

std::string FileNameOf(const std::string& name) {
    std::string file;
    for (const char letter : name) {
        const auto c = static_cast<unsigned char>(letter);
        // `WalkLeft2` becomes `walk-left2`; blanks and other signs are dropped.
        if (std::isupper(c) && !file.empty()) {
            file += '-';
        }
        if (std::isalnum(c)) {
            file += static_cast<char>(std::tolower(c));
        }
    }
    return file;
}

SetWriter::Section& SetWriter::SectionNamed(const std::string& name) {
    const auto found = std::find_if(sections.begin(), sections.end(),
                                    [&](const Section& section) { return section.name == name; });
    if (found != sections.end()) {
        return *found;
    }
    // Sections keep the order of their first use, which is also their order in the archive.
    return sections.emplace_back(Section{name, {}});
}

void SetWriter::Add(const std::string& section, int slot, const std::string& name, Bytes content) {
    std::vector<Item>& items = SectionNamed(section).items;
    for (const Item& item : items) {
        // Slots are unique within a section; another section may use the same number.
        if (item.slot == slot) {
            throw std::invalid_argument(name + " and " + item.name + " have one slot");
        }
    }
    items.push_back({slot, name});
    entries.emplace_back(name, std::move(content));
}

int SetWriter::AddImage(const std::string& name, const Bitmap& picture, std::optional<int> slot) {
    if (picture.Width() > 1024 || picture.Height() > 1024) {
        throw std::invalid_argument("the image " + name + " is larger than 1024 pixels");
    }
    // Automatic slots count on without looking at slots given by hand, so a clash between them
    // throws in Add.
    const int place = slot ? *slot : firstFree++;
    // What follows `images` in the list's name ends up in the file name: the list `images2` makes
    // `head3` into `head32.png`.
    const std::string suffix = images == "images" ? "" : images.substr(6);
    Add(images, place, FileNameOf(name) + suffix + ".png", EncodePng(picture));
    return place;
}

void SetWriter::AddAnimation(int number, const std::string& name, const AnimationData& animation) {
    const std::string suffix = animations == "animations" ? "" : animations.substr(10);
    Add(animations, number, FileNameOf(name) + suffix, WriteAnimation(animation));
}

void SetWriter::StartLists(const std::string& imageList, const std::string& animationList) {
    images = imageList;
    animations = animationList;
    // Each pair of lists counts its automatic slots from 0.
    firstFree = 0;
}

Bytes SetWriter::ToArchive() const {
    ArchiveEntries all;
    for (const Section& section : sections) {
        std::vector<Item> items = section.items;
        // Sorts a copy by slot, so the list does not depend on the order of adding. No two slots
        // are equal, which leaves one possible order.
        std::sort(items.begin(), items.end(),
                  [](const Item& a, const Item& b) { return a.slot < b.slot; });
        std::string lines;
        for (const Item& item : items) {
            lines += (lines.empty() ? "" : "\n") + std::to_string(item.slot) + "\t" + item.name;
        }
        const ByteView bytes = AsBytes(lines);
        all.emplace_back(section.name, Bytes(bytes.begin(), bytes.end()));
    }
    all.insert(all.end(), entries.begin(), entries.end());
    return WriteArchive(all);
}

}  // namespace heron
