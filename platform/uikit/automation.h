#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/uikit/modal_view.h"

namespace uikit {

// Answers dialogs when nobody sits in front of the screen. Prepared answers come first, in every
// run. Without one a run with a window waits for the person; a headless run, and one whose window
// was closed, presses the button that changes nothing. So no run ever hangs in a dialog.
class Automation {
  public:
    // An answer fits a dialog that has all that it names.
    struct Answer {
        std::string title;                // the dialog's; empty: any
        std::optional<std::string> text;  // for its text field
        std::optional<int> row;           // of its list
        std::string button;  // its title, or # and its tag; in an alert # and its place from 0.
                             // Empty: the last one
    };

    // Throws std::invalid_argument for a line that is none: title, text, row and button, separated
    // by tabs; what is empty is not given.
    static void Add(const std::string& line);
    static void Add(Answer answer);

    // A file's text, one answer a line. The error names file and line.
    static void Load(std::string_view text, const std::string& file);
    static void LogLeft();  // writes down which answers never fitted

    // Every dialog since the start, in the order of showing.
    static std::vector<Question> Shown();

    // Safe answers since the last frame of the game. Many of them mean that it asks without end.
    static int DefaultsInFrame();

    static void Reset();  // forgets everything

    // For a question that nobody could see: writes it to the log and counts it as safely answered.
    static void AnswerUnseen(const std::string& title, const std::string& message,
                             const std::string& answer);

    // For the root view. A dialog gets its answer at the second step that finds it on top, so that
    // a game which looks once a frame has seen it open. True when something was pressed.
    static bool Step();
    static void BeginFrame();
    static std::shared_ptr<Question> NoteQuestion(const std::string& title,
                                                  const std::string& message);

    // The dialog on top will get its answer without a person.
    static bool IsAnswering();
};

}  // namespace uikit
