#include "Foundation/Errors.h"

#include "Foundation/Format.h"
#include "Foundation/Text.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <mutex>
#include <span>
#include <typeinfo>
#include <unordered_map>
#include <vector>

template class std::basic_string<char>;
template class std::vector<std::string>;

namespace Foundation {

std::string Detail::Demangle(const char *name) {
    int status = 0;
    const std::unique_ptr<char, decltype(&std::free)> readable(abi::__cxa_demangle(name, nullptr, nullptr, &status),
                                                               &std::free);
    return status == 0 ? readable.get() : name;
}

struct Error::Stack {
    Stack() : count(backtrace(frames.data(), int(frames.size()))) {}

    std::array<void *, 48> frames;
    int count;
};

namespace {

std::string NameOfType(const std::type_info &type) {
    constexpr std::string_view own = "Foundation::";
    const std::string name = Detail::Demangle(type.name());
    return Replace(name.starts_with(own) ? name.substr(own.size()) : name, "::", ".");
}

std::string FindNameOfFrame(void *address) {
    // A return address may lie behind the last instruction of its function.
    const auto call = static_cast<char *>(address) - 1;
    Dl_info info{};
    if (!dladdr(call, &info))
        return "?";
    if (info.dli_sname)
        return Detail::Demangle(info.dli_sname);
    const std::string_view module = info.dli_fname ? info.dli_fname : "?";
    return Format("{0}+0x{1:x}", module.substr(module.rfind('/') + 1),
                  size_t(call - static_cast<char *>(info.dli_fbase)));
}

// The linker goes through all symbols of the program to find one, and most errors come from the same few places.
std::string NameOfFrame(void *address) {
    struct Known {
        std::mutex mutex;
        std::unordered_map<void *, std::string> names;
    };
    // Errors may come up to the very end.
    static Known &known = *new Known;
    const std::unique_lock lock(known.mutex);
    auto name = known.names.find(address);
    if (name == known.names.end())
        name = known.names.emplace(address, FindNameOfFrame(address)).first;
    return name->second;
}

bool MakesError(std::string_view frame) {
    const std::string_view name = frame.substr(0, frame.find_first_of("(<"));
    return name.find("Error::") != std::string_view::npos && !name.ends_with("::Stack");
}

template <typename Visitor>
auto VisitError(const std::exception_ptr &error, Visitor visitor) {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception &known) {
        return visitor(&known, NameOfType(typeid(known)));
    } catch (...) {
        const std::type_info *type = abi::__cxa_current_exception_type();
        return visitor(nullptr, type ? NameOfType(*type) : "unknown error");
    }
}

}

Error::Error(std::string message, std::exception_ptr cause)
    : message(std::move(message)), cause(std::move(cause)), stack(std::make_shared<const Stack>()) {}

Error::~Error() = default;

std::string Error::StackText() const {
    std::vector<std::string> names;
    for (void *address : std::span(stack->frames).first(size_t(stack->count)))
        names.push_back(NameOfFrame(address));
    // The innermost frames, down to the error's constructors, only made the error.
    const auto constructor = std::find_if(names.begin(), names.end(), MakesError);
    const auto origin = std::find_if_not(constructor, names.end(), MakesError);
    names.erase(names.begin(), origin == names.end() ? names.begin() : origin);
    return "  at " + Join("\n  at ", names);
}

ArgumentMissingError::ArgumentMissingError(std::string_view parameterName)
    : ArgumentError("Missing argument: " + std::string(parameterName)), parameterName(parameterName) {}

std::string MessageOf(const std::exception_ptr &error) {
    if (!error)
        return {};
    return VisitError(error, [](const std::exception *known, const std::string &kind) {
        return known ? std::string(known->what()) : kind;
    });
}

std::string Describe(const std::exception_ptr &error) {
    std::string text;
    for (std::exception_ptr current = error; current;) {
        text += text.empty() ? "" : "\ncaused by ";
        current = VisitError(current, [&text](const std::exception *known, const std::string &kind) {
            text += known ? kind + ": " + known->what() : kind;
            const auto *own = dynamic_cast<const Error *>(known);
            if (!own)
                return std::exception_ptr();
            text += "\n" + own->StackText();
            return own->Cause();
        });
    }
    return text;
}

}
