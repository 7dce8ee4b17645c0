/*
 * Locates settings by their path, describes or removes them, and finds changes whose values don't
 * fit the settings they would replace. FindOtherKinds walks both dictionaries together through
 * AddOtherKinds, which keeps the current path in one shared vector and copies it into each slip.
 * ValueIn and TakeFrom later follow such a path through a tree with ChildOf, one step at a time.
 */
#include "CommonSdk/Data/SettingSlip.h"

#include "Foundation/Conversion.h"
#include "Foundation/Format.h"

#include <algorithm>

namespace Kelvane::CommonSdk {

static bool IsIndex(std::string_view step) {
    return std::ranges::all_of(step, [](char letter) { return letter >= '0' && letter <= '9'; });
}

std::string SettingSlip::PathText() const {
    std::string text;
    for (const std::string &step : path) {
        // A dictionary key made of digits looks like an index, too: "a", "5" gives "a[5]". The
        // first step is written without brackets in any case.
        if (IsIndex(step) && !text.empty())
            text += "[" + step + "]";
        else
            text += (text.empty() ? "" : ".") + step;
    }
    return text;
}

std::string SettingSlip::ToString() const { return isUnknown || path.empty() ? problem : PathText() + ": " + problem; }

// Returns null if there is no such member.
static Value ChildOf(const Value &place, const std::string &step) {
    if (place.IsDictionary()) {
        const Value *const found = place.AsDictionary().Find(step);
        return found ? *found : Value();
    }
    // SIZE_MAX stands for a step that is no index. It is never below the count, so the result is
    // null.
    const size_t index = place.IsList() ? TryParse<size_t>(step).value_or(SIZE_MAX) : SIZE_MAX;
    return place.IsList() && index < place.AsList().Count() ? place.AsList()[index] : Value();
}

Value SettingSlip::ValueIn(const Value &settings) const {
    Value place = settings;
    // Once a step finds nothing, `place` is null and stays so for the remaining steps.
    for (const std::string &step : path)
        place = ChildOf(place, step);
    return place;
}

// A stored null counts as missing. The first test also ensures that the containers on the way
// exist and that a last index is within its list, which the lines after it rely on.
bool SettingSlip::TakeFrom(const Dictionary &settings) const {
    if (path.empty() || ValueIn(settings).IsNull())
        return false;
    Value place = settings;
    // Stops one step early, at the container that holds the value.
    for (size_t i = 0; i + 1 < path.size(); ++i)
        place = ChildOf(place, path[i]);
    if (place.IsDictionary())
        return place.AsDictionary().Remove(path.back());
    place.AsList().RemoveAt(Parse<size_t>(path.back()));
    return true;
}

std::string_view NameOfKind(const Value &value) {
    return value.IsText()         ? "a text"
           : value.IsNumber()     ? "a number"
           : value.IsList()       ? "a list"
           : value.IsDictionary() ? "a dictionary"
           : value.IsNull()       ? "null"
                                  : "true or false";
}

static bool IsOfKind(const Value &own, const Value &changed) {
    if (own.IsNull() || changed.IsNull())
        return true;
    // Must come before the test for a text, which accepts whatever gets that far, such as 5 or
    // true.
    if (own.IsDictionary() || own.IsList() || changed.IsDictionary() || changed.IsList())
        return own.Kind() == changed.Kind();
    return own.IsText() ||
           (own.IsNumber() ? TryConvert<double>(changed).has_value() : TryConvert<bool>(changed).has_value());
}

static void AddOtherKinds(const Dictionary &settings, const Dictionary &changes, std::vector<std::string> &path,
                          std::vector<SettingSlip> &found) {
    for (const auto &[key, changed] : changes) {
        const Value *const own = settings.Find(key);
        // A key that the settings lack replaces nothing, so it cannot be of another kind.
        if (!own)
            continue;
        path.emplace_back(key);
        if (!IsOfKind(*own, changed))
            found.push_back({path, Format("expected {0}, found {1}", NameOfKind(*own), NameOfKind(changed))});
        else if (own->IsDictionary() && changed.IsDictionary())
            AddOtherKinds(own->AsDictionary(), changed.AsDictionary(), path, found);
        // Each key added above must be taken off again, or the paths of the following entries
        // would be wrong.
        path.pop_back();
    }
}

std::vector<SettingSlip> FindOtherKinds(const Dictionary &settings, const Dictionary &changes) {
    std::vector<SettingSlip> found;
    std::vector<std::string> path;
    AddOtherKinds(settings, changes, path, found);
    return found;
}

}
