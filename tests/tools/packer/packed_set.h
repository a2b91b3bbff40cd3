/*
 * Holds the images and animations of one archive by slot number, all read in the constructor.
 */
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/engine/texture.h"

// Reads a packed set of pictures back, as plainly as possible.
struct PackedSet {
    // For a kind below 0, sourceX and sourceY are 0, as the archive stores none.
    struct State {
        int time, kind, x, y, width, height, sourceX, sourceY;
    };
    struct Animation {
        int frames = 0;
        std::vector<std::vector<State>> layers;
    };

    explicit PackedSet(const std::string& file, const std::string& imageList = "images",
                       const std::string& animationList = "animations");

    std::map<int, std::shared_ptr<engine::Texture>> images;
    std::map<int, Animation> animations;
};
