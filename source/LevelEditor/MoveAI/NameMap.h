#pragma once

#include "MatchGame/Board/NameId.h"

#include <vector>

namespace LevelEditor {

// Values by the name of a kind of block, found without a search: the move AI asks for some at every break.
template <typename T>
class NameMap {
public:
    struct Entry {
        MatchGame::NameId name;
        T value;
    };

    bool IsEmpty() const { return entries.empty(); }
    void Clear() {
        places.clear();
        entries.clear();
    }
    T *Find(MatchGame::NameId name) {
        const uint32_t place = name.Number() < places.size() ? places[name.Number()] : 0;
        return place ? &entries[place - 1].value : nullptr;
    }
    const T *Find(MatchGame::NameId name) const { return const_cast<NameMap *>(this)->Find(name); }
    // Replaces an older value with that name.
    T &Set(MatchGame::NameId name, T value) {
        if (T *const old = Find(name))
            return *old = std::move(value);
        if (name.Number() >= places.size())
            places.resize(name.Number() + 1);
        entries.push_back({name, std::move(value)});
        places[name.Number()] = static_cast<uint32_t>(entries.size());
        return entries.back().value;
    }
    // A name that is there already throws a DuplicateKeyError.
    T &Add(MatchGame::NameId name, T value) {
        if (Find(name))
            throw DuplicateKeyError(name.Text());
        return Set(name, std::move(value));
    }
    void Remove(MatchGame::NameId name) {
        if (!Find(name))
            return;
        const uint32_t place = std::exchange(places[name.Number()], 0);
        entries.erase(entries.begin() + place - 1);
        for (uint32_t &other : places)
            other -= other > place;
    }

    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

private:
    // For each name's number the position of its entry, from 1 on; 0 if it has none.
    std::vector<uint32_t> places;
    std::vector<Entry> entries;
};

}
