#pragma once

#include <vector>

#include "framework/core/maths/geometry_values.h"
#include "framework/graphics/matrix.h"
#include "framework/graphics/saved_values.h"

namespace heron {

// Where on its target a context draws.
//
// A draw at (x, y) in canvas units is placed in two steps. The model matrix moves by the origin,
// scales the canvas to the target's pixels and moves to the viewport. Pushed transforms act before
// it and around the draw's own point: a spinner turns in place, and an icon drawn at (x, y) under a
// pushed scale of 0.5 stands at (x, y) at half its size.
//
// To turn or scale a group of draws about one canvas point, change the model matrix: take a copy
// with GetSelectedMatrix, put a PreScale or PreRotate about the point in front, SetSelectedMatrix,
// draw, and set the copy back. Every change of origin, scale or viewport makes the matrix anew.
class TransformState {
  public:
    void SetOrigin(float x, float y);
    int GetOriginX() const { return static_cast<int>(origin.x); }
    int GetOriginY() const { return static_cast<int>(origin.y); }
    void PushOrigin(bool relative, float x, float y);  // relative: added to the current one
    void PopOrigin();

    // The scale of the whole canvas, 100 being one pixel for a unit.
    void SetFontScale(float percent);
    float GetFontScale() const { return fontScale; }

    // Pops without a push do nothing, here and in all states.
    void PushTransform(const Matrix& transform);
    void PopTransform();
    bool HasTransform() const { return !pushed.empty(); }

    Matrix GetSelectedMatrix() const { return model; }
    void SetSelectedMatrix(const Matrix& matrix);

    // From the local corner of a draw to the target's pixels, y down.
    const Matrix& GetCurrentMatrix() const { return current; }
    void MapPoint(float& x, float& y) const { current.MapPoint(x, y); }
    // The bounds of the transformed rectangle.
    FloatRect TransformRect(float x, float y, float w, float h) const;

  protected:
    // While it lives, (x, y) belongs to the matrix when transforms are pushed, and is then (0, 0).
    class Fold {
      public:
        Fold(TransformState& owner, float& x, float& y);
        ~Fold();
        Fold(const Fold&) = delete;
        Fold& operator=(const Fold&) = delete;

      private:
        TransformState& state;
        const bool active;
        Matrix savedModel;
    };

    void SetViewportPixels(int x, int y);
    void ResetTransform();

    size_t GetTransformDepth() const { return pushed.size(); }
    size_t GetOriginDepth() const { return savedOrigins.Depth(); }

  private:
    void RebuildModel();
    void UpdateCurrent();

    FloatPoint origin;
    float fontScale = 100;
    FloatPoint viewport;
    Matrix model;
    Matrix current;
    std::vector<Matrix> pushed;  // each holds all older ones too
    SavedValues<FloatPoint> savedOrigins;

    friend class Fold;
};

}  // namespace heron
