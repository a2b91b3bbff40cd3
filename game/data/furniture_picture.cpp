/*
 * Splits a frame's layers into runs of one drawing depth each, cut at the depth markers, and
 * counts its lamp points.
 */
#include "game/data/furniture_picture.h"

namespace heron {

FurnitureFrame::FurnitureFrame(const PictureFrame& layers) {
    LayerRun run;
    const auto close = [&] {
        // Two markers in a row, or one at the end, leave an empty run, which is dropped.
        if (run.end > run.first) {
            runs.push_back(run);
        }
    };
    for (int32_t i = 0; i < static_cast<int32_t>(layers.size()); i++) {
        const PictureLayer& layer = layers[i];
        lampPoints += layer.kind == PictureLayer::LampPoint;
        if (layer.kind == PictureLayer::DepthMarker) {
            close();
            run = {i + 1, i + 1, layer.value};
        } else if (layer.kind == PictureLayer::Place && run.end <= run.first) {
            run = {i + 1, i + 1, run.depth};  // nothing to see yet
        } else {
            run.end = i + 1;
        }
    }
    close();
}

}  // namespace heron
