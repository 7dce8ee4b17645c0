/*
 * Reads and writes values deep inside an object by following a text path. Both calls first walk to
 * the object that has the last member. They then use this member by name if it has no key, or look
 * up the element's place if it has one. A step that isn't found gives an empty place or instance,
 * which ends the walk.
 */
#include "Engine/Utilities/Reflection.h"

#include "Foundation/Numbers.h"

namespace Norvex {

namespace {

struct Step {
    std::string_view member;
    // The text in brackets, such as "2" in "boosters[2]".
    std::optional<std::string_view> key;
};

Step ParseStep(std::string_view text) {
    const size_t open = text.find('[');
    // Without an opening bracket, open is npos and this search finds nothing either, so the whole
    // text is taken as a member name.
    const size_t close = text.find(']', open);
    if (close == std::string_view::npos || close == open + 1)
        return {text, std::nullopt};
    return {text.substr(0, open), text.substr(open + 1, close - open - 1)};
}

// Returns an empty place if there is no such field or element.
Place Find(Instance declarer, const Step &step) {
    const Place member = declarer.Find(step.member);
    if (!member || !step.key)
        return member;
    if (const Place element = member.type->ElementUnder(member.address, *step.key))
        return element;
    // Reached only if nothing is found under the text as a key. Text that isn't a number gives an
    // empty place, and so does a negative index, which must be caught before the cast to size_t
    // would make it huge.
    const std::optional<int32_t> index = TryParse<int32_t>(*step.key);
    return index && *index >= 0 ? member.type->ElementAt(member.address, size_t(*index)) : Place();
}

// Returns the object that has the path's last member, and cuts the path down to this member.
Instance WalkToLast(Instance declarer, std::string_view &path) {
    // For "wallet.boosters[2].count", the steps are "wallet" and "boosters[2]", and the caller's
    // path is left as "count".
    for (size_t dot = path.find('.'); declarer && dot != std::string_view::npos; dot = path.find('.')) {
        const Place place = Find(declarer, ParseStep(path.substr(0, dot)));
        declarer = place ? place.Object() : Instance();
        path.remove_prefix(dot + 1);
    }
    return declarer;
}

}

Value ReflectionExtensions::GetObject(Instance declarer, std::string_view path) {
    declarer = WalkToLast(declarer, path);
    if (!declarer)
        return {};
    const Step last = ParseStep(path);
    if (!last.key)
        return declarer.Get(last.member);
    const Place place = Find(declarer, last);
    return place ? place.Get() : Value();
}

bool ReflectionExtensions::TrySetValue(Instance declarer, std::string_view path, const Value &value) {
    declarer = WalkToLast(declarer, path);
    if (!declarer)
        return false;
    const Step last = ParseStep(path);
    // An Error thrown while the value is set gives the same answer as a missing path. Other
    // exceptions pass through.
    try {
        if (!last.key)
            return declarer.Set(last.member, value);
        const Place place = Find(declarer, last);
        if (place)
            place.Set(value);
        return bool(place);
    } catch (const Error &) {
        return false;
    }
}

}
