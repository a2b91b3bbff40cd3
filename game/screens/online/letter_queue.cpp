#include "game/screens/online/letter_queue.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "framework/core/text/text_util.h"
#include "framework/core/values/boxed_value.h"
#include "framework/data/codec/field_stream.h"
#include "framework/input/online/online_texts.h"

namespace heron {

namespace {

int ReadNumber(const std::string& text) {
    try {
        return IntValue::Parse(text);
    } catch (const std::logic_error&) {
        return 0;
    }
}

// Who sends a thing that a command names: the letter that fits best.
std::string FindSender(const std::vector<Letter>& letters, const Letter& named) {
    int best = 0;
    std::string sender;
    for (const Letter& letter : letters) {
        if (letter.group != named.group) {
            continue;
        }
        const bool areMany = named.itemCount > 1 && letter.itemCount > 1;
        const int fit = letter.item == named.item ? 3 : areMany ? 2 : 1;
        if (fit >= best) {
            best = fit;
            sender = letter.sender;
        }
    }
    return sender;
}

}  // namespace

LetterRequest::Subject LetterRequest::GetSubject(const std::vector<Letter>& letters) const {
    if (letter != NoLetter) {
        const Letter& about = letters.at(static_cast<size_t>(letter));
        return {std::string(about.sender), about.key, about.group, about.item,
                about.itemCount,           0,         ""};
    }
    Subject subject;
    const size_t tab = command.find(online_texts::FieldSeparator);
    if (tab != command.npos) {
        subject.number = ReadNumber(command.substr(0, tab));
        subject.words = LetterContent::CleanText(command.substr(tab + 1));
    } else if (IsCommand()) {
        const size_t comma = std::min(command.find(','), command.size());
        const Letter named(0, command.substr(0, comma), "");
        subject.code = command.substr(0, comma);
        subject.target = command.substr(std::min(comma + 1, command.size()));
        subject.group = named.group;
        subject.item = named.item;
        subject.itemCount = named.itemCount;
        if (subject.target.empty()) {
            subject.target = FindSender(letters, named);
        }
    }
    return subject;
}

bool LetterRequest::IsSameAs(const LetterRequest& other) const {
    return letter == other.letter && command == other.command &&
           (letter == NoLetter || kind == other.kind);
}

bool LetterRequest::NeedsShop(const std::vector<Letter>& letters) const {
    return IsCommand() ||
           (letter != NoLetter && letters.at(static_cast<size_t>(letter)).Has(Letter::InShop));
}

void LetterRequest::Fields(FieldStream& fields) {
    fields.Int32(letter);
    fields.Text(command);
    fields.UInt8(kind, {HandOut, CallBack});
    fields.Bool(isAnnounced);
}

bool LetterQueue::Add(LetterRequest request, bool isForced) {
    const bool waits = std::ranges::any_of(
        requests, [&](const LetterRequest& known) { return known.IsSameAs(request); });
    if (waits && !isForced) {
        return false;
    }
    requests.push_back(std::move(request));
    return true;
}

bool LetterQueue::Remove(int letter, LetterRequest::Kind kind) {
    const LetterRequest* const found = Find(letter, kind);
    return found && Remove(LetterRequest(*found));
}

bool LetterQueue::Remove(const LetterRequest& request) {
    const auto found = std::ranges::find_if(
        requests, [&](const LetterRequest& known) { return known.IsSameAs(request); });
    if (found == requests.end()) {
        return false;
    }
    requests.erase(found);
    return true;
}

const LetterRequest* LetterQueue::Find(int letter, LetterRequest::Kind kind) const {
    const auto found = std::ranges::find_if(
        requests, [&](const LetterRequest& request) { return request.IsFor(letter, kind); });
    return found == requests.end() ? nullptr : &*found;
}

std::vector<LetterRequest> LetterQueue::Pending(bool needsShop) const {
    std::vector<LetterRequest> pending = requests;
    std::erase_if(pending, [&](const LetterRequest& request) {
        return request.NeedsShop(letters) != needsShop;
    });
    return pending;
}

void LetterQueue::Drop(bool needsShop) {
    std::erase_if(requests, [&](const LetterRequest& request) {
        return request.NeedsShop(letters) == needsShop;
    });
}

void LetterQueue::Process(bool isInShop, const Handler& handle) {
    beginsAnew = true;
    if (std::exchange(isProcessing, true)) {
        return;  // asked by a handler
    }
    struct Mark {
        bool& flag;
        ~Mark() { flag = false; }
    } running{isProcessing};
    while (std::exchange(beginsAnew, false)) {
        for (size_t i = 0; i < requests.size() && !beginsAnew; ++i) {
            if (requests[i].isRunning || (requests[i].NeedsShop(letters) && !isInShop)) {
                continue;
            }
            requests[i].isRunning = true;
            const LetterRequest request = requests[i];  // it may be gone afterwards
            if (handle(request)) {
                beginsAnew = true;
            } else if (i < requests.size()) {
                requests[i].isRunning = false;
            }
        }
    }
}

}  // namespace heron
