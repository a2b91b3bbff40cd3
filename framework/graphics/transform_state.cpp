/*
 * Keeps the matrix that takes a draw's local corner to target pixels. Origin, scale and viewport
 * make up `model`, pushed transforms stand apart, and UpdateCurrent joins both into `current`, so
 * every change has to end there.
 */
#include "framework/graphics/transform_state.h"

#include <algorithm>
#include <array>

#include "framework/core/program/debug_log.h"

namespace heron {

void TransformState::SetOrigin(float x, float y) {
    origin = {x, y};
    RebuildModel();
}

void TransformState::PushOrigin(bool relative, float x, float y) {
    savedOrigins.Push(origin);
    SetOrigin(relative ? origin.x + x : x, relative ? origin.y + y : y);
}

void TransformState::PopOrigin() {
    if (const auto saved = savedOrigins.Pop()) {
        SetOrigin(saved->x, saved->y);
    }
}

void TransformState::SetFontScale(float percent) {
    fontScale = percent;
    RebuildModel();
}

void TransformState::PushTransform(const Matrix& transform) {
    Matrix product = transform;
    if (!pushed.empty()) {
        // Holding the whole product lets UpdateCurrent use the last entry alone, and popping needs
        // no inverse.
        product.Multiply(pushed.back());
    }
    pushed.push_back(product);
    UpdateCurrent();
}

void TransformState::PopTransform() {
    if (pushed.empty()) {
        DebugLog::Log("A transform is taken back that nobody has set");
        return;
    }
    pushed.pop_back();
    UpdateCurrent();
}

// Origin, scale and viewport keep their values, so the next RebuildModel discards this matrix.
void TransformState::SetSelectedMatrix(const Matrix& matrix) {
    model = matrix;
    UpdateCurrent();
}

FloatRect TransformState::TransformRect(float x, float y, float w, float h) const {
    std::array<FloatPoint, 4> corners{{{x, y}, {x + w, y}, {x + w, y + h}, {x, y + h}}};
    current.MapPoints(corners);
    // Starts from a real corner; starting from zero would stretch the bounds to the target's
    // corner.
    FloatPoint low = corners[0];
    FloatPoint high = corners[0];
    for (const FloatPoint& corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void TransformState::SetViewportPixels(int x, int y) {
    viewport = {static_cast<float>(x), static_cast<float>(y)};
    SetOrigin(0, 0);
}

void TransformState::ResetTransform() {
    pushed.clear();
    savedOrigins.Clear();
    fontScale = 100;
    // Comes last, because it rebuilds the matrices from the values reset above.
    SetViewportPixels(0, 0);
}

void TransformState::RebuildModel() {
    // The last step acts first on a point: with origin 10, scale 200 and viewport 5, x 3 becomes
    // (3 + 10) * 2 + 5 = 31.
    model = Matrix::CreateTranslate(viewport.x, viewport.y);
    model.PreScale(fontScale / 100, fontScale / 100).PreTranslate(origin.x, origin.y);
    UpdateCurrent();
}

void TransformState::UpdateCurrent() {
    current = model;
    if (!pushed.empty()) {
        current.PreMultiply(pushed.back());
    }
}

TransformState::Fold::Fold(TransformState& owner, float& x, float& y)
    : state(owner), active(owner.HasTransform()) {
    if (active) {
        savedModel = state.model;
        // Under a pushed scale of 0.5, a draw at (100, 40) would land at (50, 20). Here its corner
        // is (0, 0), which the scale leaves alone, and the model then moves it to (100, 40).
        state.model.PreTranslate(x, y);
        state.UpdateCurrent();
        x = 0;
        y = 0;
    }
}

TransformState::Fold::~Fold() {
    if (active) {
        // Also overwrites any change of origin or scale made in the meantime.
        state.SetSelectedMatrix(savedModel);
    }
}

}  // namespace heron
