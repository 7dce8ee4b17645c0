/*
 * Merges in place by walking the dictionaries recursively: Merge starts MergeKeys, which hands
 * each key to MergeKey, and this descends again for two dictionaries or settles a single value.
 * `path` is shared by the whole walk and names the current key, so that IsAddedUp can test it
 * against the patterns. The former state tells a change from an untouched value, and a key that is
 * missing from a state is handled as null.
 */
#include "Engine/State/Versions.h"

#include "Foundation/Lenient.h"
#include "GameServices/data/Data.h"

#include <algorithm>

namespace Norvex {

bool Versions::AreSame(const Value &a, const Value &b) {
    return gs::data::Data::GetDelta(Dictionary{{"value", a}}, Dictionary{{"value", b}}).IsEmpty();
}

// Returns the former number with the changes of both devices added. Missing numbers count as 0, and unreadable ones as
// unchanged. Returns null if a device has removed the number and the sum is 0 or less.
static Value SumOf(const Value &there, const Value &own, const Value &former) {
    const auto isDamaged = [](const Value &amount) { return !amount.IsNull() && !amount.IsNumber(); };
    if (isDamaged(own) || isDamaged(there))
        return isDamaged(own) ? there : own;
    // Adds both devices' amounts and takes their common start off once: former 100, there 120 and
    // own 90 give 120 + 90 - 100 = 110.
    const auto sum = [&]<typename T>(T) {
        const auto amount = [](const Value &number) { return number.IsNumber() ? Convert<T>(number) : T(0); };
        return amount(there) + amount(own) - amount(former);
    };
    // Null counts as whole, so that a missing number doesn't turn an integer sum into a
    // floating-point one.
    const auto isWhole = [](const Value &number) { return number.IsInteger() || !number.IsNumber(); };
    const Value all = isWhole(there) && isWhole(own) && isWhole(former) ? Value(sum(int64_t(0))) : Value(sum(0.));
    return (own.IsNull() || there.IsNull()) && Convert<double>(all) <= 0 ? Value() : all;
}

// --- Merging lists ---

bool Versions::AreSameThing(const Value &a, const Value &b) {
    const auto idOf = [](const Value &item) {
        return item.IsDictionary() ? ValueAt(item.AsDictionary(), "instanceId") : Value();
    };
    // Only `a` decides whether ids or whole values are compared.
    return idOf(a).IsNull() ? AreSame(a, b) : AreSame(idOf(a), idOf(b));
}

static bool TakeFrom(const List &items, const Value &item) {
    for (size_t i = 0; i < items.Count(); ++i) {
        if (Versions::AreSameThing(items[i], item)) {
            items.RemoveAt(i);
            return true;
        }
    }
    return false;
}

// Returns `there` with the changes from `former` to `own`. New entries go where `own` has them: at the start or at the
// end.
static List EntriesOfBoth(const List &there, const List &own, const Value &former) {
    // A clone, because TakeFrom removes entries in place. What is left after the loop are the
    // former entries that `own` no longer has. Each match takes just one entry, so duplicates are
    // counted.
    const List usedUp = former.IsList() ? former.Clone().AsList() : List(), added;
    bool isNewestFirst = false;
    for (size_t i = 0; i < own.Count(); ++i) {
        if (TakeFrom(usedUp, own[i]))
            continue;
        isNewestFirst |= i == 0 && !usedUp.IsEmpty();
        added.Add(own[i]);
    }
    // With former [A, B], own [C, A] and there [A, B, D], B is used up and C is new at the start:
    // [A, B, D] becomes [A, D] and then [C, A, D].
    const List all = Value(there).Clone().AsList();
    for (const Value &item : usedUp)
        TakeFrom(all, item);
    size_t place = isNewestFirst ? 0 : all.Count();
    for (const Value &item : added)
        if (std::ranges::none_of(there, [&](const Value &other) { return Versions::AreSameThing(item, other); }))
            all.Insert(place++, item);
    return all;
}

// --- Merging values ---

static Value OfBoth(const Value &there, const Value &own, const Value &former) {
    if (own.IsNull() || there.IsNull())
        return own.IsNull() ? there : own;
    if (own.IsList() && there.IsList())
        return EntriesOfBoth(there.AsList(), own.AsList(), former);
    if (own.Is<bool>() && there.Is<bool>())
        return own.Get<bool>() || there.Get<bool>();
    if (own.IsNumber() && there.IsNumber())
        return Convert<double>(own) > Convert<double>(there) ? own : there;
    return there;
}

bool Versions::IsAddedUp(const Path &path) const {
    // Each key of the path eats one step of the pattern. If the pattern runs out early, or
    // something is left of it at the end, there is no match.
    return std::ranges::any_of(addedUp, [&](std::string_view pattern) {
        for (const std::string_view key : path) {
            const std::string_view step = pattern.substr(0, pattern.find('.'));
            if (step.empty() || (step != "*" && step != key))
                return false;
            pattern.remove_prefix(std::min(step.size() + 1, pattern.size()));
        }
        return pattern.empty();
    });
}

void Versions::MergeKey(const Dictionary &present, std::string_view key, const Value &own, const Value &former,
                        Path &path) const {
    const Value there = ValueAt(present, key);
    if (own.IsDictionary() && there.IsDictionary())
        return MergeKeys(there.AsDictionary(), own.AsDictionary(),
                         former.IsDictionary() ? former.AsDictionary() : Dictionary(), path);
    // Nothing has changed on this device, so the other one's value stays, or stays removed.
    if (AreSame(own, former))
        return;
    Value merged = IsAddedUp(path)          ? SumOf(there, own, former)
                   : AreSame(there, former) ? own
                                            : OfBoth(there, own, former);
    // Former 10, there 2 and own 3 make -5, which Forgiven turns into 0.
    if (debts == Debts::Forgiven && IsAddedUp(path) && merged.IsNumber() && Convert<double>(merged) < 0)
        merged = 0;
    if (merged.IsNull())
        present.Remove(key);
    else
        present.Set(key, merged);
}

void Versions::MergeKeys(const Dictionary &present, const Dictionary &own, const Dictionary &former, Path &path) const {
    const auto merge = [&](std::string_view key, const Value &mine) {
        path.push_back(key);
        MergeKey(present, key, mine, ValueAt(former, key), path);
        path.pop_back();
    };
    for (const auto &[key, value] : own)
        merge(key, value);
    // Keys that `own` has lost are passed on as null, which lets MergeKey see the removal.
    for (const auto &[key, value] : former)
        if (!own.Has(key))
            merge(key, nullptr);
}

void Versions::Merge(const Dictionary &present, const Dictionary &own, const Dictionary &former) const {
    Path path;
    MergeKeys(present, own, former, path);
}

}
