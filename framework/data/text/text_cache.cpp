#include "framework/data/text/text_cache.h"

#include <functional>
#include <utility>

namespace heron {

namespace {

constexpr int64_t LifeTime = 20;  // frames

}  // namespace

size_t TextCache::Hash::operator()(const Question& question) const {
    const std::hash<std::string_view> hash;
    const size_t values = question.values ? hash(*question.values) : 0;
    return hash(question.text) ^ (values * 31) ^ static_cast<size_t>(question.byLine);
}

const std::string* TextCache::Find(const Question& question) {
    const auto found = answers.find(question);
    if (found == answers.end()) {
        return nullptr;
    }
    found->second.lastUse = frame;
    return &found->second.text;
}

const std::string& TextCache::Put(const Question& question, std::string answer) {
    return answers.try_emplace(Key(question), Answer{std::move(answer), frame}).first->second.text;
}

void TextCache::OnFrame() {
    frame++;
    std::erase_if(answers,
                  [this](const auto& entry) { return frame - entry.second.lastUse >= LifeTime; });
    std::erase_if(cleared, [this](const auto& old) { return frame - old.first > 1; });
}

void TextCache::Clear() {
    cleared.emplace_back(frame, std::move(answers));
    answers.clear();
}

}  // namespace heron
