#pragma once

#include "Foundation/Bytes.h"

#include <concepts>
#include <exception>
#include <functional>
#include <source_location>
#include <string>
#include <string_view>
#include <variant>

namespace Kelvane::CommonSdk {

// A record is logged if its level is at least the minimum level. None is only used as a minimum level, and lets nothing
// through.
enum class LogLevel : int32_t { Trace, Debug, Info, Warn, Error, None };

// The place in the code that made a record. As the last parameter of a function it fills itself in:
//     void Warn(std::string_view message, CallSite site = std::source_location::current());
struct CallSite {
    CallSite() = default;
    constexpr CallSite(const std::source_location &location)
        : method(MethodIn(location.function_name())), line(int32_t(location.line())), path(location.file_name()) {}
    // Takes the line and the path from `site`, for functions that pass on the log calls of their callers.
    CallSite(std::string_view method, const CallSite &site) : method(method), line(site.line), path(site.path) {}

    // The method's name without its class. A lambda counts as the method around it.
    std::string_view method;
    int32_t line = 0;
    std::string_view path;

private:
    // The name before the first parameter list: "Buy" in "void Game::Shop<T>::Buy(int) [with T = int]".
    static constexpr std::string_view MethodIn(std::string_view signature) {
        int templateDepth = 0;
        for (size_t i = 0; i < signature.size(); ++i) {
            if (signature[i] == '<')
                ++templateDepth;
            else if (signature[i] == '>')
                --templateDepth;
            else if (signature[i] == '(' && templateDepth == 0) {
                size_t start = i;
                while (start > 0 && IsPartOfName(signature[start - 1]))
                    --start;
                if (start < i)
                    return signature.substr(start, i - start);
            }
        }
        return signature;
    }
    static constexpr bool IsPartOfName(char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '~';
    }
};

// The message of a log call: a text, or a function that makes the text and is only called if a writer needs it. It only
// refers to the text or function, so don't store it: use it as a parameter.
class LogMessage {
public:
    using Function = std::function<std::string()>;

    LogMessage(std::string_view text) : text(text) {}
    LogMessage(const std::string &text) : text(text) {}
    LogMessage(const char *text) : text(text) {}
    template <std::invocable F>
    LogMessage(const F &makeText)
        : makeText(&makeText), keep([](const void *function) { return Function(*static_cast<const F *>(function)); }) {}

    // Makes a copy for records, which may outlive the call.
    std::variant<std::string, Function> Keep() const {
        if (keep)
            return keep(makeText);
        return std::string(text);
    }

private:
    std::string_view text;
    const void *makeText = nullptr;
    Function (*keep)(const void *function) = nullptr;
};

// One log call as the writers get it. To change a record, copy it: the copy keeps the id and the time.
class LogInfo {
public:
    LogInfo() = default;
    // The record gets a new id and the current time.
    LogInfo(LogLevel level, std::string_view category, const LogMessage &message,
            std::exception_ptr exception = nullptr, const CallSite &site = {});

    // Makes the text anew at every call if the message is a function.
    std::string MessageText() const;
    void SetMessage(const LogMessage &newMessage) { message = newMessage.Keep(); }
    // The record as compact JSON.
    std::string ToString() const;

    Uuid id;
    // Milliseconds since the Unix epoch.
    int64_t timestamp = 0;
    LogLevel level = LogLevel::None;
    std::string category;
    // The situation at the time of logging, such as the player's state.
    std::string logContext;
    std::exception_ptr exception;
    std::string methodName;
    int32_t lineNumber = 0;
    std::string path;

private:
    std::variant<std::string, LogMessage::Function> message;
};

}
