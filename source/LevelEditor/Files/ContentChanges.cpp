#include "LevelEditor/Files/ContentChanges.h"

#include "Foundation/Numbers.h"

#include <algorithm>

namespace LevelEditor {

namespace {

class Merger {
public:
    Merger(std::vector<ContentConflict> *conflicts, ConflictWinner winner) : conflicts(conflicts), winner(winner) {}

    // Without a target there is nothing there yet.
    Value Merge(const Value &before, const Value &now, const Value *target, const std::string &place) {
        if (before == now)
            return target ? *target : now;
        if (before.IsDictionary() && now.IsDictionary() && (!target || target->IsDictionary()))
            return MergeEntries(before.AsDictionary(), now.AsDictionary(),
                                target ? target->AsDictionary() : Dictionary(), place);
        if (before.IsList() && now.IsList() && target && target->IsList())
            return MergeItems(before.AsList(), now.AsList(), target->AsList(), place);
        return Choose(before, now, target, place);
    }

private:
    Dictionary MergeEntries(const Dictionary &before, const Dictionary &now, const Dictionary &target,
                            const std::string &place) {
        Dictionary merged;
        const auto copy = [&](bool areParts) {
            for (const auto &[key, value] : target) {
                if (key.starts_with('#') == areParts && !merged.Has(key))
                    merged.Set(key, value);
            }
        };
        copy(false);
        const std::string prefix = place.empty() ? "" : place + ".";
        for (const auto &[key, value] : now) {
            const Value *const old = before.Find(key), *const there = target.Find(key);
            if (old && *old == value)
                continue;
            merged.Set(key, old ? Merge(*old, value, there, prefix + std::string(key))
                                : Choose({}, value, there, prefix + std::string(key)));
        }
        // Fields stand before the parts of a file.
        copy(true);
        for (const auto &[key, value] : before) {
            const Value *const there = target.Find(key);
            if (!now.Has(key) && there && Choose(value, {}, there, prefix + std::string(key)).IsNull())
                merged.Remove(key);
        }
        return merged;
    }

    List MergeItems(const List &before, const List &now, const List &target, const std::string &place) {
        List merged;
        const Value wholeTarget = target;
        const size_t count = before.Count();
        if (now.Count() == count && target.Count() == count) {
            for (size_t i = 0; i < count; ++i)
                merged.Add(Merge(before[i], now[i], &target[i], place + "[" + ToText(i) + "]"));
            return merged;
        }
        size_t first = 0, last = 0;
        const size_t shorter = std::min(count, now.Count());
        while (first < shorter && before[first] == now[first])
            ++first;
        while (last < shorter - first && before[count - 1 - last] == now[now.Count() - 1 - last])
            ++last;
        // Somebody else has added or removed some too.
        if (target.Count() != count) {
            const Value chosen = Choose(before, now, &wholeTarget, place);
            if (target.Count() < first + last || chosen == wholeTarget)
                return chosen.AsList();
        }
        for (size_t i = 0; i < first; ++i)
            merged.Add(target[i]);
        for (size_t i = first; i < now.Count() - last; ++i)
            merged.Add(now[i]);
        for (size_t i = target.Count() - last; i < target.Count(); ++i)
            merged.Add(target[i]);
        return merged;
    }

    Value Choose(const Value &before, const Value &now, const Value *target, const std::string &place) {
        const Value found = target ? *target : Value();
        if (!conflicts || found == before || found == now)
            return now;
        conflicts->push_back({place, now, found});
        return winner == ConflictWinner::Wanted ? now : found;
    }

    std::vector<ContentConflict> *const conflicts;
    const ConflictWinner winner;
};

}

Value ApplyChanges(const Value &before, const Value &now, const Value &target, std::vector<ContentConflict> *conflicts,
                   ConflictWinner winner) {
    return Merger(conflicts, winner).Merge(before, now, &target, "");
}

}
