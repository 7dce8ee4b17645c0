#include "MatchGame/Board/NameId.h"

#include "Foundation/Describe.h"

#include <deque>
#include <mutex>
#include <shared_mutex>

namespace MatchGame {

namespace {

// All names with their numbers. None is ever removed, not even at a restart of the game, since plain data everywhere
// refers to names by number.
struct NameTable {
    std::shared_mutex mutex;
    std::deque<std::string> texts{""};
    std::unordered_map<std::string_view, uint32_t> numbers{{texts.front(), 0}};
};

NameTable &Names() {
    static NameTable &names = *new NameTable;
    return names;
}

}

NameId::NameId(std::string_view text) {
    NameTable &names = Names();
    std::unique_lock lock(names.mutex);
    auto found = names.numbers.find(text);
    if (found == names.numbers.end()) {
        names.texts.emplace_back(text);
        found = names.numbers.emplace(names.texts.back(), names.texts.size() - 1).first;
    }
    number = found->second;
}

const std::string &NameId::Text() const {
    NameTable &names = Names();
    std::shared_lock lock(names.mutex);
    return names.texts[number];
}

void NamedAsset::SetName(std::string value) {
    id = NameId(value);
    DataAsset::SetName(std::move(value));
}

void NamedAsset::Describe(TypeDescription<NamedAsset> type) { type.Base<DataAsset>().Abstract(); }

}
