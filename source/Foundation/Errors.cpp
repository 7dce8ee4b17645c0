#include "Foundation/Errors.h"

#include "Foundation/Format.h"
#include "Foundation/Text.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstdlib>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <link.h>
#include <mutex>
#include <numeric>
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

// Finds the exported functions of the program by their addresses. The linker's own search would go through all half a
// million of them for each name.
class FunctionNames {
public:
    explicit FunctionNames(const link_map &program) : start(program.l_addr) {
        const auto find = [&](ElfW(Sxword) tag) {
            const ElfW(Dyn) *entry = program.l_ld;
            while (entry->d_tag != tag && entry->d_tag != DT_NULL)
                ++entry;
            return entry->d_un.d_ptr;
        };
        symbols = reinterpret_cast<const ElfW(Sym) *>(find(DT_SYMTAB));
        names = reinterpret_cast<const char *>(find(DT_STRTAB));
        const auto *table = reinterpret_cast<const uint32_t *>(find(DT_GNU_HASH));
        if (!table)
            return;
        // The number of symbols is not stored. It follows from the hash table, since one of its chains ends with the
        // last symbol.
        const uint32_t first = table[1];
        const uint32_t *buckets = table + 4 + table[2] * sizeof(ElfW(Addr)) / sizeof(uint32_t);
        const uint32_t *chains = buckets + table[0];
        uint32_t end = *std::max_element(buckets, chains);
        while (end && !(chains[end++ - first] & 1)) {
        }
        const auto forEachFunction = [&](auto &&action) {
            for (uint32_t index = first; index < end; ++index) {
                if (ELF64_ST_TYPE(symbols[index].st_info) == STT_FUNC)
                    action(symbols[index].st_value / pageSize, index);
            }
        };
        forEachFunction([&](size_t page, uint32_t) {
            if (page + 2 > pages.size())
                pages.resize(page + 2);
            ++pages[page + 1];
        });
        std::partial_sum(pages.begin(), pages.end(), pages.begin());
        functions.resize(pages.empty() ? 0 : pages.back());
        std::vector<uint32_t> free = pages;
        forEachFunction([&](size_t page, uint32_t index) { functions[free[page]++] = index; });
    }

    const char *Find(const void *call) const {
        const size_t address = size_t(call) - start;
        // The function may begin some pages before the address.
        for (size_t next = std::min(address / pageSize + 2, pages.size()); next-- > 1;) {
            const ElfW(Sym) *last = nullptr;
            for (size_t i = pages[next - 1]; i < pages[next]; ++i) {
                const ElfW(Sym) &symbol = symbols[functions[i]];
                if (symbol.st_value <= address && (!last || symbol.st_value >= last->st_value))
                    last = &symbol;
            }
            if (last)
                return address - last->st_value < last->st_size ? names + last->st_name : nullptr;
        }
        return nullptr;
    }

private:
    static constexpr size_t pageSize = 4096;

    const size_t start;
    const ElfW(Sym) * symbols;
    const char *names;
    // The indices of the functions' symbols, grouped by the memory pages on which the functions begin. To sort them all
    // would hold up the frame of the first error.
    std::vector<uint32_t> functions;
    // For each memory page, the index in `functions` at which its functions begin. The last entry is the end.
    std::vector<uint32_t> pages;
};

std::string FindNameOfFrame(void *address) {
    // A return address may lie after the last instruction of its function.
    const auto call = static_cast<char *>(address) - 1;
    dl_find_object found{};
    if (_dl_find_object(call, &found) != 0)
        return "?";
    const link_map &module = *found.dlfo_link_map;
    std::string_view file = module.l_name;
    const char *name = nullptr;
    if (file.empty()) {
        static const FunctionNames &program = *new FunctionNames(module);
        name = program.Find(call);
        file = program_invocation_name;
    } else if (Dl_info info{}; dladdr(call, &info)) {
        name = info.dli_sname;
    }
    return name ? Detail::Demangle(name)
                : Format("{0}+0x{1:x}", file.substr(file.rfind('/') + 1),
                         size_t(call - static_cast<char *>(found.dlfo_map_start)));
}

// Remembers the names, since most errors come from the same few places.
std::string NameOfFrame(void *address) {
    struct Known {
        std::mutex mutex;
        std::unordered_map<void *, std::string> names;
    };
    // Never deleted, since errors may occur until the very end.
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
    // Leaves out the frames that only created the error: from the innermost one up to the error's constructors.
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
