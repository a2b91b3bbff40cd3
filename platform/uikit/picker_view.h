#pragma once

#include <string>
#include <vector>

#include "platform/uikit/drag.h"
#include "platform/uikit/view.h"

namespace uikit {

// A list that turns under a fixed mark: the row at the mark is the selected one. It turns by
// dragging, the wheel, Up and Down, or a tap on a row.
class PickerView : public View {
  public:
    PickerView() { clipsToBounds = true; }

    std::vector<std::string> rows;
    float rowHeight = 50;

    void SelectRow(int row);  // none when it lies outside the list
    int SelectedRow() const;  // -1: none

    void Draw(Painter& painter) override;
    bool Pointer(const Touch& touch) override;
    void Cancel() override { SelectRow(SelectedRow()); }  // it stands still between two rows
    bool Key(const engine::KeyPress& press) override;

  private:
    void Turn(float toPlace);

    float place = -1;  // the row at the mark; between two rows while a finger drags
    Drag drag;
};

}  // namespace uikit
