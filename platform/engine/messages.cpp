#include "platform/engine/messages.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace engine {

class MessageObject {
  public:
    std::string name;
    MessageMethods methods;
};

namespace {

struct Message {
    std::weak_ptr<MessageObject> object;
    std::string method;
    std::string text;
};

struct State {
    std::vector<std::weak_ptr<MessageObject>> objects;  // the newest last
    std::vector<Message> waiting;
};

State& Shared() {
    static State state;
    return state;
}

}  // namespace

MessageHandle RegisterObject(const std::string& name, MessageMethods methods) {
    auto object = std::make_shared<MessageObject>();
    object->name = name;
    object->methods = std::move(methods);

    std::vector<std::weak_ptr<MessageObject>>& objects = Shared().objects;
    std::erase_if(objects, [](const auto& known) { return known.expired(); });
    objects.push_back(object);
    return object;
}

void SendObjectMessage(const std::string& object, const std::string& method,
                       const std::string& text) {
    State& state = Shared();
    const auto found = std::find_if(state.objects.rbegin(), state.objects.rend(),
                                    [&](const std::weak_ptr<MessageObject>& known) {
                                        const MessageHandle live = known.lock();
                                        return live && live->name == object;
                                    });
    if (found != state.objects.rend()) {
        state.waiting.push_back({*found, method, text});
    }
}

void DeliverMessages() {
    // What a message sends in its turn waits for the next frame.
    const std::vector<Message> messages = std::exchange(Shared().waiting, {});
    for (const Message& message : messages) {
        const MessageHandle object = message.object.lock();
        if (!object) {
            continue;
        }
        const auto method = object->methods.find(message.method);
        if (method != object->methods.end()) {
            method->second(message.text);
        }
    }
}

}  // namespace engine
