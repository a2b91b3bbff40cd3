#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

namespace engine {

// Messages to objects known by name, as the device's views send them to the game. They arrive at
// the start of the next frame, in the order of sending. Main thread only.

using MessageMethods = std::map<std::string, std::function<void(const std::string& text)>>;

// An object is known under its name as long as the handle lives.
class MessageObject;
using MessageHandle = std::shared_ptr<MessageObject>;
[[nodiscard]] MessageHandle RegisterObject(const std::string& name, MessageMethods methods);

// The message goes to the object that bears the name now (the one registered last). When it has
// gone before the next frame, or has no such method, the message is dropped.
void SendObjectMessage(const std::string& object, const std::string& method,
                       const std::string& text);

void DeliverMessages();  // the loop calls it

}  // namespace engine
