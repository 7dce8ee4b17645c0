#include "LevelEditor/Files/ContentChanges.h"

#include "Foundation/Numbers.h"

#include <algorithm>
#include <ranges>

namespace LevelEditor {

namespace {

bool IsGathering(const Value &entry) { return entry.IsDictionary() && entry.AsDictionary().Has("gather"); }

class Merger {
public:
    Merger(std::vector<ContentConflict> *conflicts, ConflictWinner winner) : conflicts(conflicts), winner(winner) {}

    // Without a target there is nothing there yet.
    Value Merge(const Value &before, const Value &now, const Value *target, const std::string &place) {
        if (before == now)
            return target ? *target : now;
        // Fields of one class say nothing in another one.
        if (conflicts && (TypeOf(before) != TypeOf(now) || (target && TypeOf(before) != TypeOf(*target))))
            return Choose(before, now, target, place);
        if (before.IsDictionary() && now.IsDictionary() && (!target || target->IsDictionary()))
            return MergeEntries(before.AsDictionary(), now.AsDictionary(),
                                target ? target->AsDictionary() : Dictionary(), place);
        if (before.IsList() && now.IsList() && target && target->IsList())
            return MergeItems(before.AsList(), now.AsList(), target->AsList(), place);
        return Choose(before, now, target, place);
    }

private:
    static Value TypeOf(const Value &value) {
        const Value *const type = value.IsDictionary() ? value.AsDictionary().Find("type") : nullptr;
        return type ? *type : Value();
    }

    Dictionary MergeEntries(const Dictionary &before, const Dictionary &now, const Dictionary &target,
                            const std::string &place) {
        Dictionary merged;
        const std::string prefix = place.empty() ? "" : place + ".";
        // Fields stand before the parts of a file. Each keeps its place, and new ones come last.
        for (const bool areParts : {false, true}) {
            for (const auto &[key, value] : target) {
                if (key.starts_with('#') == areParts)
                    merged.Set(key, value);
            }
            for (const auto &[key, value] : now) {
                const Value *const old = before.Find(key), *const there = target.Find(key);
                if (key.starts_with('#') != areParts || (old && *old == value))
                    continue;
                // What others have taken away comes back whole, or not at all.
                if (conflicts && old && !there) {
                    conflicts->push_back({prefix + std::string(key), value, {}});
                    if (winner == ConflictWinner::Wanted)
                        merged.Set(key, value);
                    continue;
                }
                merged.Set(key, old ? Merge(*old, value, there, prefix + std::string(key))
                                    : Choose({}, value, there, prefix + std::string(key)));
            }
        }
        for (const auto &[key, value] : before) {
            const Value *const there = target.Find(key);
            if (!now.Has(key) && there && Choose(value, {}, there, prefix + std::string(key)).IsNull())
                merged.Remove(key);
        }
        return merged;
    }

    // A file's list that gathers has fewer entries than what was loaded. Those of its own stand before and behind; only
    // they can be changed there.
    List MergeGathering(const List &before, const List &now, const List &target, const std::string &place) {
        const std::span<Value> entries = target.Items();
        const size_t ownBefore = size_t(std::ranges::find_if(entries, IsGathering) - entries.begin());
        const size_t ownBehind = size_t(std::ranges::find_if(entries | std::views::reverse, IsGathering) -
                                        (entries | std::views::reverse).begin());
        const auto [first, last] = CommonEnds(before, now);
        const size_t count = before.Count();
        const bool isBefore = count - last <= ownBefore;
        if (!isBefore && first + ownBehind < count)
            return target;
        // From the beginning, or from the end.
        const auto placeInTarget = [&](size_t index) { return isBefore ? index : target.Count() + index - count; };
        List merged;
        for (size_t i = 0; i < placeInTarget(first); ++i)
            merged.Add(target[i]);
        const bool isSameLength = now.Count() == count;
        for (size_t i = first; i < now.Count() - last; ++i)
            merged.Add(isSameLength ? Merge(before[i], now[i], &target[placeInTarget(i)], place + "[" + ToText(i) + "]")
                                    : now[i]);
        for (size_t i = placeInTarget(count - last); i < target.Count(); ++i)
            merged.Add(target[i]);
        return merged;
    }

    // How many entries are the same at the beginning, and at the end.
    static std::pair<size_t, size_t> CommonEnds(const List &before, const List &now) {
        size_t first = 0, last = 0;
        const size_t count = before.Count(), shorter = std::min(count, now.Count());
        while (first < shorter && before[first] == now[first])
            ++first;
        while (last < shorter - first && before[count - 1 - last] == now[now.Count() - 1 - last])
            ++last;
        return {first, last};
    }

    List MergeItems(const List &before, const List &now, const List &target, const std::string &place) {
        if (std::ranges::any_of(target.Items(), IsGathering))
            return MergeGathering(before, now, target, place);
        List merged;
        const Value wholeTarget = target;
        const size_t count = before.Count();
        if (now.Count() == count && target.Count() == count) {
            for (size_t i = 0; i < count; ++i)
                merged.Add(Merge(before[i], now[i], &target[i], place + "[" + ToText(i) + "]"));
            return merged;
        }
        const auto [first, last] = CommonEnds(before, now);
        // Somebody else has added or removed some too, or changed what is replaced here.
        const auto isAsBefore = [&](size_t i) { return target[i] == before[i]; };
        if (conflicts &&
            (target.Count() != count || !std::ranges::all_of(std::views::iota(first, count - last), isAsBefore)))
            return Choose(before, now, &wholeTarget, place).AsList();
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

bool Gathers(const Value &value) {
    if (value.IsList())
        return std::ranges::any_of(value.AsList().Items(), Gathers);
    if (!value.IsDictionary())
        return false;
    const Dictionary entries = value.AsDictionary();
    return IsGathering(value) ||
           std::any_of(entries.begin(), entries.end(), [](const auto &entry) { return Gathers(entry.value); });
}

Value WithoutReferences(const Value &value, const std::string &key) {
    if (value.IsText())
        return value.AsText() == key ? Value() : value;
    if (value.IsList()) {
        List items;
        for (const Value &item : value.AsList())
            items.Add(WithoutReferences(item, key));
        return items;
    }
    if (!value.IsDictionary())
        return value;
    Dictionary fields;
    for (const auto &[name, field] : value.AsDictionary())
        fields.Set(name, WithoutReferences(field, key));
    return fields;
}

Value ApplyChanges(const Value &before, const Value &now, const Value &target, std::vector<ContentConflict> *conflicts,
                   ConflictWinner winner) {
    return Merger(conflicts, winner).Merge(before, now, &target, "");
}

}
