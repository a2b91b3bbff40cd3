/*
 * Plays the game's server for the tests. Serve takes an HTTP request apart, records it and then
 * looks for its answer in a fixed order: a planned fault, a form, a file, and last a command with
 * hidden parameters. Commands go through Answer to the friends, the tables or a ready reply, and a
 * Refused thrown on the way becomes an NG answer. Tests plan faults and read the recorded requests
 * while calls may be coming in, so these lists are guarded by the mutex; the private helpers
 * expect Serve to hold it.
 */
#include "tests/online/stand_in_server.h"

#include <algorithm>
#include <chrono>
#include <regex>
#include <thread>
#include <utility>

#include "framework/core/bytes/md5.h"
#include "framework/core/text/text_util.h"
#include "framework/core/text/url_encoder.h"
#include "framework/data/codec/base64_util.h"
#include "framework/input/online/online_texts.h"
#include "framework/input/online/service_address.h"
#include "tests/online/wire_answer.h"

namespace heron {

namespace {

using namespace online_texts;

constexpr int MostServed = 20000;  // a client that asks without end is stopped some day

// Calls that anybody may ask.
constexpr std::string_view Open[] = {LoginCall,    TimeCall,    VersionCall,
                                     AppTableCall, CatalogCall, IconCall};

// Splits before it decodes, so an encoded & inside a value does not break it apart. A piece
// without = becomes a name with an empty value; the two `min` calls keep `substr` from starting
// beyond the end. When a name comes twice, the last one wins.
std::map<std::string, std::string> ReadParameters(std::string_view query) {
    std::map<std::string, std::string> parameters;
    for (const std::string& piece : TextUtil::SplitPlain(query, "&")) {
        const size_t equals = std::min(piece.find('='), piece.size());
        const std::string value = piece.substr(std::min(equals + 1, piece.size()));
        parameters[piece.substr(0, equals)] = UrlEncoder::Decode(value);
    }
    return parameters;
}

std::string Framed(std::string_view payload) {
    return "OK\n" + std::string(payload);
}

}  // namespace

// The handler uses the other members, so `server` is declared after all that Serve needs: it is
// made after them and destroyed before them.
StandInServer::StandInServer()
    : server([this](const HttpServer::Request& http) { return Serve(http); }) {}

// A parameter that is absent and one that is empty look the same to the caller.
std::string StandInServer::Request::Get(const std::string& name) const {
    const auto found = parameters.find(name);
    return found == parameters.end() ? "" : found->second;
}

std::vector<StandInServer::Request> StandInServer::TakeRequests() {
    std::lock_guard lock(mutex);
    // Takes the list and leaves an empty one under a single lock, so that no request slips in
    // between and is lost.
    return std::exchange(requests, {});
}

int StandInServer::CountOf(std::string_view command) const {
    std::lock_guard lock(mutex);
    // Requests that were made to fail count too, as Serve records them before it looks for a
    // fault.
    return static_cast<int>(std::ranges::count(requests, command, &Request::command));
}

void StandInServer::Fail(std::string_view command, FaultCase how, int times) {
    std::lock_guard lock(mutex);
    // Three times means three entries, and each request uses up one.
    faults.insert(faults.end(), static_cast<size_t>(times), {std::string(command), how});
}

void StandInServer::Heal() {
    std::lock_guard lock(mutex);
    faults.clear();
}

// The oldest entry that fits is used, whether it names the command or fits any. If one for any
// command was planned before one for "time", a time request takes the first and leaves the second.
// The mutex has to be held already; it cannot be locked twice by the same thread.
std::optional<StandInServer::FaultCase> StandInServer::TakeFault(const std::string& command) {
    const auto fault = std::ranges::find_if(
        faults, [&](const auto& entry) { return entry.first.empty() || entry.first == command; });
    if (fault == faults.end()) {
        return std::nullopt;
    }
    FaultCase how = fault->second;
    faults.erase(fault);
    return how;
}

HttpServer::Answer StandInServer::Serve(const HttpServer::Request& http) {
    if (++served > MostServed) {
        return {"", "503 Enough"};
    }
    // GET /mb/g25/time?qz=... : what lies below the address of the server is the command.
    const std::string target = http.line.substr(http.line.find('/') + 1);
    const size_t mark = std::min(target.find('?'), target.size());
    const std::string shown = target.substr(std::min(mark + 1, target.size()));

    Request request;
    // Cuts off one leading folder, so mb/g25/time is recorded as time.
    request.command = std::regex_replace(target.substr(0, mark), std::regex("^(mb/g25|web)/"), "");
    request.parameters = ReadParameters(shown);
    request.body.assign(http.body.begin(), http.body.end());
    const std::string hidden = request.Get("qz");
    const bool isForm = request.command.starts_with(FormFolder);
    bool isSound = true;
    // Forms carry their parameters in the body, and these replace whatever stood in the address.
    if (isForm) {
        request.parameters = ReadParameters(http.body);
    } else if (!hidden.empty()) {
        // Has to come before the parameters are replaced below, as the checksums stand beside the
        // hidden text and not in it. A body needs its own checksum only when there is one. A
        // mismatch is only noted here, so that the request is still recorded; Answer refuses it.
        isSound = request.Get("qd") == HexMd5(AsBytes(hidden)) &&
                  (request.body.empty() || request.Get("bm") == HexMd5(request.body)) &&
                  request.Get("ts").size() == 14;
        const std::string open = ServiceAddress::Open(target);
        request.parameters = ReadParameters(open.substr(open.find('?') + 1));
    }

    std::unique_lock lock(mutex);
    // Recorded before any fault, so that a test can also count the attempts that failed.
    requests.push_back(request);
    if (const std::optional<FaultCase> fault = TakeFault(request.command)) {
        if (fault->fault == Fault::Delay) {
            // Sleeps without the lock, so that other requests and the test itself go on meanwhile.
            // Afterwards the request is answered as usual.
            lock.unlock();
            std::this_thread::sleep_for(std::chrono::milliseconds(fault->number));
            lock.lock();
        } else {
            return Fake(*fault);
        }
    }
    if (isForm) {
        return {AnswerForm(request)};
    }
    // Files go out as they are, without the OK line and without asking for hidden parameters.
    if (const auto file = files.find(request.command); file != files.end()) {
        return {std::string(AsText(file->second))};
    }
    if (hidden.empty()) {
        return {"", "404 Not Found"};
    }
    try {
        return {Framed(Answer(request, isSound))};
    } catch (const Refused& refused) {
        return {"NG\n" + std::to_string(refused.status) + "\n" + refused.message};
    } catch (const std::exception&) {
        // Input that a helper cannot read, such as a line with too few fields in Stages, ends here
        // and is answered as malformed instead of ending the server.
        return {"NG\n" + std::to_string(Malformed) + "\n"};
    }
}

HttpServer::Answer StandInServer::Fake(const FaultCase& how) const {
    using namespace std::string_literals;
    switch (how.fault) {
        case Fault::Refusal:
            return {"NG\n" + std::to_string(how.number) + "\n" + how.text};
        case Fault::HttpError:
            return {"", "500 Broken"};
        case Fault::Redirect:
            return {"", "302 Found", "Location: " + how.text + "\r\n"};
        case Fault::Silence:
            return {.body = "", .isMissing = true};
        case Fault::CutBody:
            // The framed body has 103 bytes, so a cut at 50 falls well inside it.
            return {.body = Framed(std::string(100, 'x')), .cut = 50};
        case Fault::EmptyBody:
            return {""};
        case Fault::Page:
            return {"<html>Welcome to our hotel</html>"};
        case Fault::BareOk:
            return {"OK"};
        case Fault::LongPart:
            // The `s` suffix keeps the zero bytes; as a plain literal the text would end at the
            // first of them.
            return {Framed("\0\0\x10\0abc"s)};
        case Fault::NegativePart:
            // Written as two literals because a, b and c are hex digits and would otherwise be
            // read as part of the last escape.
            return {Framed("\xff\xff\xff\xf0"s + "abc")};
        case Fault::CutPart:
            return {Framed("\0\0\0\x10\0\0\0\7\0\0"s)};
        case Fault::LeafAsRoot:
            return {Framed("ZIP\0\0\0\x09\x83\0"s)};
        case Fault::ManyLines: {
            std::string lines;
            for (int i = 0; i < 1000; ++i) {
                lines += std::to_string(i) + "\n";
            }
            return {Framed(lines)};
        }
        case Fault::HugeNumber:
            return {Framed("2147483647")};
        case Fault::Answer:
            return {Framed(how.text)};
        // Serve handles a delay itself and does not pass it on to here.
        case Fault::Delay:
            break;
    }
    return {""};
}

// The pointer leads into the vector and is good only until the next user is added.
const StandInServer::User* StandInServer::FindUser(const std::string& code) const {
    const auto user = std::ranges::find(users, code, &User::code);
    return user == users.end() ? nullptr : &*user;
}

// The source starts from a fixed seed, so the same calls in the same order give the same texts in
// each run.
std::string StandInServer::RandomText(size_t length) {
    std::string text(length, '0');
    std::ranges::generate(text, [&] { return "0123456789abcdef"[chance.NextInt(16)]; });
    return text;
}

std::string StandInServer::AnswerLogin(const Request& request) {
    const std::string code = request.Get("uc");
    const User* user = FindUser(code);
    // Only a call without a code makes a new user; a code that nobody has is refused.
    if (!user && !code.empty()) {
        throw Refused{UnknownUser, ""};
    }
    if (!user) {
        // Numbers follow the order of arrival: the first user is 1001, the second 1002. The
        // pointer is taken after the insertion, which may move all users.
        users.push_back({RandomText(32), 1001 + static_cast<int32_t>(users.size())});
        user = &users.back();
    }
    return TextUtil::Join(
        {required, std::to_string(time), user->code, std::to_string(user->number), "0"}, "\n");
}

std::string StandInServer::Answer(const Request& request, bool isSound) {
    const std::string& command = request.command;
    const User* const user = FindUser(request.Get("uc"));
    const auto get = [&request](const std::string& name) { return request.Get(name); };
    if (!isSound) {
        throw Refused{Malformed, ""};
    }
    // From here on `user` can be null only for the calls in Open. The branches that use
    // `user->number` rely on their calls not being listed there.
    if (!user && std::ranges::find(Open, command) == std::end(Open)) {
        throw Refused{UnknownUser, ""};
    }
    if (command == LoginCall) {
        return AnswerLogin(request);
    }
    if (command == TimeCall) {
        return std::to_string(time);
    }
    if (command == VersionCall) {
        return required;
    }
    if (command == RecordsCall) {
        return tables.Answer(user->number, get, request.body);
    }
    if (command == FriendCall) {
        return friends.Friend(user->number, get);
    }
    if (command == StagesCall) {
        return friends.Stages(user->number, request.body);
    }
    if (command == ContentCall) {
        return friends.Content(user->number, get, request.body);
    }
    if (command == GoodsCall) {
        return friends.Goods(user->number);
    }
    if (command == TransferCall) {
        return friends.Transfer(user->number, get, request.body);
    }
    if (command == ReportCall) {
        return JoinParts({{0, 0, 0, 1}});
    }
    if (command == AppTableCall) {
        // The client names the version it has; with 2 it is up to date and gets nothing. This 2
        // and the one written below have to change together.
        if (get("v") == "2") {
            return "";
        }
        ByteWriter table;
        BinarySerializer::WriteInt32(table, 2);
        BinarySerializer::WriteString(table, titles);
        const Bytes bytes = table.ToArray();
        return std::string(AsText(bytes));
    }
    // A command without a prepared answer still succeeds, with an empty payload.
    const auto answer = answers.find(command);
    return answer == answers.end() ? "" : std::string(AsText(answer->second));
}

std::string StandInServer::AnswerForm(const Request& request) {
    const std::string form = request.command.substr(FormFolder.size());
    const std::string payload = request.Get("p1");
    const std::string tag = request.Get("p2");
    if (form == "register") {
        // A device gets a key once and the same one ever after; a key that the test has put in
        // beforehand is kept.
        std::string& key = accounts[payload];
        key = key.empty() ? RandomText(16) : key;
        return key;
    }
    if (form == "sync") {
        return "2025-01-31|ok|0";
    }
    // Looks up the part before the first semicolon and spends the token, so a second try with the
    // same text fails.
    const auto isFind = [&](const std::string& text) {  // what an event has taken, once
        const auto found = tokens.find(text.substr(0, text.find(';')));
        return found != tokens.end() && found->second == "event" && tokens.erase(found->first) == 1;
    };
    const auto isKnown = [&] {
        // The number of a user is public, so only his code proves that he asks.
        const User* const user = FindUser(request.Get("p3"));
        // The token is tried last, so it is spent only when the tag is "user", the code is known
        // and the payload is not simply the user's own number.
        return tag == "account" || tag == "game" || tag == "link" || tag == "submit" ||
               tag == "page" ||
               (tag == "user" && user &&
                (payload == std::to_string(user->number) || isFind(payload)));
    };
    if (form == "event") {
        // Both tokens are spent, even if only one of them was still there. The same token given
        // twice counts once, 1 + 0, and is not enough.
        const bool isFresh = tokens.erase(payload) + tokens.erase(tag) == 2;
        if (!isFresh) {
            return "";
        }
    } else if (form != "link" && (form != "token" || !isKnown())) {
        return "";
    }
    // A new token remembers the form it came from, and `isFind` accepts only those from "event".
    const std::string token = RandomText(24);
    tokens[token] = form;
    return token;
}

}  // namespace heron
