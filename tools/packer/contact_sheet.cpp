/*
 * Gathers titled rows of frames and lays them out from left to right on a page of fixed width,
 * starting a new row where the next piece does not fit. Add only stores; Save composes the page
 * and writes it whole and in enlarged parts.
 */
#include "tools/packer/contact_sheet.h"

#include <algorithm>

#include "framework/core/bytes/whole_file.h"
#include "tools/packer/placeholder.h"
#include "tools/packer/sketch/flat.h"

namespace heron {

namespace {

constexpr int PageWidth = 340;
constexpr int PartHeight = 450;
constexpr int Gap = 4;
constexpr int TitleHeight = 7;
constexpr Color8 Ground{186, 196, 178, 255};
constexpr Color8 Ink{60, 60, 70, 255};

}  // namespace

void ContactSheet::Add(const DrawnAnimation& drawn) {
    std::vector<Bitmap> frames;
    for (size_t i = 0; i < drawn.frames.size(); i++) {
        frames.push_back(Flatten(drawn.frames[i], drawn.entry->frames[i]));
    }
    Add(std::to_string(drawn.entry->number) + " " + drawn.entry->name, std::move(frames));
}

void ContactSheet::Add(const std::string& title, std::vector<Bitmap> frames) {
    // This drops only repeats that follow each other: A A B A becomes A B A.
    frames.erase(std::unique(frames.begin(), frames.end()), frames.end());
    items.push_back({title, std::move(frames)});
}

Bitmap ContactSheet::Compose() const {
    // Starts at the greatest height a page can have; the end of this method cuts off what stayed
    // unused.
    Bitmap page(PageWidth, 8192);
    FillBox(page, {0, 0, PageWidth, page.Height()}, Ground);
    int x = Gap;
    int y = Gap;
    int rowHeight = 0;
    const auto wrap = [&](int width) {
        // At the start of a row nothing wraps, so a frame wider than the page does not leave an
        // empty row above it.
        if (x > Gap && x + width > PageWidth) {
            x = Gap;
            y += rowHeight + Gap;
            rowHeight = 0;
        }
    };
    for (const Item& item : items) {
        const int titleWidth = 4 * static_cast<int>(item.title.size());
        int whole = 0;
        for (const Bitmap& frame : item.frames) {
            whole += frame.Width() + 2;
        }
        // Tries to keep a title and all its frames on one row. An item too wide for that starts a
        // new row and wraps again between its frames.
        wrap(std::min(std::max(titleWidth, whole), PageWidth - Gap));
        DrawTinyText(page, x, y, item.title, Ink);
        const int titleEnd = x + titleWidth;
        for (const Bitmap& frame : item.frames) {
            wrap(frame.Width());
            Blit(frame, page, x, y + TitleHeight);
            x += frame.Width() + 2;
            rowHeight = std::max(rowHeight, frame.Height() + TitleHeight);
        }
        x = std::max(x, titleEnd) + Gap;
    }
    return Crop(page, 0, 0, PageWidth, std::min(y + rowHeight + Gap, page.Height()));
}

void ContactSheet::Save(const std::filesystem::path& folder) const {
    const Bitmap page = Compose();
    WholeFile::Write(folder / (set + ".png"), EncodePng(page));
    // A page 1000 high gives parts of 450, 450 and 100, numbered from 1.
    for (int part = 0; part * PartHeight < page.Height(); part++) {
        const int height = std::min(PartHeight, page.Height() - part * PartHeight);
        const Bitmap piece = Crop(page, 0, part * PartHeight, PageWidth, height);
        WholeFile::Write(folder / (set + "-large-" + std::to_string(part + 1) + ".png"),
                         EncodePng(Enlarge(piece, 3)));
    }
}

}  // namespace heron
