#include "LevelEditor/Files/ContentChanges.h"

#include <algorithm>
#include <ranges>

namespace LevelEditor {

namespace {

bool IsGathering(const Value &entry) { return entry.IsDictionary() && entry.AsDictionary().Has("gather"); }

// Applies the difference between before and now to the target, which is null if its tree has no such value yet.
Value Merge(const Value &before, const Value &now, const Value *target);

Dictionary MergeEntries(const Dictionary &before, const Dictionary &now, const Dictionary &target) {
    Dictionary merged;
    // Fields stand before the parts of a file. Existing entries keep their order, and new ones come last.
    for (const bool areParts : {false, true}) {
        for (const auto &[key, value] : target) {
            if (key.starts_with('#') == areParts)
                merged.Set(key, value);
        }
        for (const auto &[key, value] : now) {
            const Value *const old = before.Find(key);
            if (key.starts_with('#') == areParts && !(old && *old == value))
                merged.Set(key, old ? Merge(*old, value, target.Find(key)) : value);
        }
    }
    for (const auto &[key, value] : before) {
        if (!now.Has(key))
            merged.Remove(key);
    }
    return merged;
}

// How many entries are the same at the beginning, and at the end.
std::pair<size_t, size_t> CommonEnds(const List &before, const List &now) {
    size_t first = 0, last = 0;
    const size_t count = before.Count(), shorter = std::min(count, now.Count());
    while (first < shorter && before[first] == now[first])
        ++first;
    while (last < shorter - first && before[count - 1 - last] == now[now.Count() - 1 - last])
        ++last;
    return {first, last};
}

List MergeItems(const List &before, const List &now, const List &target) {
    const std::span<Value> entries = target.Items();
    const bool isGathering = std::ranges::any_of(entries, IsGathering);
    const size_t count = before.Count();
    // How many entries, from the start and from the end of `before`, can be matched with entries of the target. Changes
    // to the others can't be merged, for instance where a "gather" brings entries from other files.
    std::pair<size_t, size_t> known{count, count};
    if (isGathering)
        known = {std::ranges::find_if(entries, IsGathering) - entries.begin(),
                 std::ranges::find_if(entries | std::views::reverse, IsGathering) -
                     (entries | std::views::reverse).begin()};
    else if (target.Count() != count)
        known = CommonEnds(before, target);
    List merged;
    if (now.Count() == count) {
        for (const Value &entry : entries)
            merged.Add(entry);
        for (size_t i = 0; i < count; ++i) {
            const bool isBefore = i < known.first, isKnown = isBefore || i + known.second >= count;
            if (before[i] == now[i] || (!isKnown && isGathering))
                continue;
            if (!isKnown)
                return now;
            Value &entry = merged.Items()[isBefore ? i : target.Count() + i - count];
            entry = Merge(before[i], now[i], &entry);
        }
        return merged;
    }
    const auto [first, last] = CommonEnds(before, now);
    const bool isBefore = count - last <= known.first;
    if (!isBefore && first + known.second < count)
        return isGathering ? target : now;
    // Converts an index in `before` to the same entry's index in the target.
    const auto placeInTarget = [&](size_t index) { return isBefore ? index : target.Count() + index - count; };
    for (size_t i = 0; i < placeInTarget(first); ++i)
        merged.Add(target[i]);
    for (size_t i = first; i < now.Count() - last; ++i)
        merged.Add(now[i]);
    for (size_t i = placeInTarget(count - last); i < target.Count(); ++i)
        merged.Add(target[i]);
    return merged;
}

Value Merge(const Value &before, const Value &now, const Value *target) {
    // The target may already have the same change.
    if (before == now || (target && *target == now))
        return target ? *target : now;
    if (before.IsDictionary() && now.IsDictionary() && (!target || target->IsDictionary()))
        return MergeEntries(before.AsDictionary(), now.AsDictionary(), target ? target->AsDictionary() : Dictionary());
    if (before.IsList() && now.IsList() && target && target->IsList())
        return MergeItems(before.AsList(), now.AsList(), target->AsList());
    return now;
}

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

Value ApplyChanges(const Value &before, const Value &now, const Value &target) { return Merge(before, now, &target); }

}
