/*
 * Compares two trees to make an overlay, and applies overlays to a tree in place. OverlayNode
 * walks both trees together, with a child node for each pair of dictionaries or lists, and
 * estimates as it goes whether the child's overlay is shorter than the new value; AddChange then
 * picks one of the two. LayOverlay goes the other way and calls itself through LayOverDictionary
 * and LayOverList for nested overlays. Both directions must agree on the marks and on the escaping
 * of keys.
 */
#include "CommonSdk/Data/Overlay.h"

#include "Foundation/Text.h"

#include <algorithm>

namespace Kelvane::CommonSdk {

namespace {

constexpr std::string_view appendKey = "+";
constexpr std::string_view truncateKey = "-";
constexpr std::string_view deleteKey = "-";
constexpr char replaceMark = '=';
constexpr char escapeMark = '\\';

// "-" becomes "\-", and "=a" becomes "\=a". "+" needs no escape, since it has a special meaning
// only for lists, whose other keys are indices.
std::string EscapeKey(std::string_view key) {
    const bool isMarked = key.find_first_of("\\=-") == 0;
    return (isMarked ? std::string(1, escapeMark) : "") + std::string(key);
}

std::string_view UnescapeKey(std::string_view key) { return key.starts_with(escapeMark) ? key.substr(1) : key; }

// The length of a leaf as text, in UTF-16 units.
int32_t CostOf(const Value &leaf) {
    if (leaf.IsNull())
        return 4;
    if (leaf.Is<bool>())
        return leaf.Get<bool>() ? 4 : 5;
    // The 2 is for the quotes.
    if (leaf.IsText())
        return int32_t(Utf16Length(leaf.AsText())) + 2;
    return leaf.IsNumber() ? int32_t(Convert<std::string>(leaf).size()) : 0;
}

// The changes from one dictionary or list to another, as an overlay. `cost` is the overlay's length (1 if empty) minus
// that of the whole new value: below 0, the overlay is shorter.
class OverlayNode {
public:
    // Both values must be dictionaries, or both lists: the kind of `to` decides how `from` is
    // read.
    OverlayNode(const Value &from, const Value &to, int depth) : depth(depth) {
        Json::CheckDepth(depth);
        if (to.IsDictionary())
            Compare(from.AsDictionary(), to.AsDictionary());
        else
            Compare(from.AsList(), to.AsList());
    }

    bool HasChanges() const { return !overlay.IsEmpty(); }
    const Dictionary &AsOverlay() const { return overlay; }

private:
    void Compare(const Dictionary &from, const Dictionary &to) {
        for (const auto &[key, value] : to)
            if (!from.Has(key))
                AddWhole(key, value);

        const List deletions;
        for (const auto &[key, value] : from) {
            const int32_t keyCost = int32_t(Utf16Length(key));
            const Value *newValue = to.Find(key);
            if (!newValue) {
                deletions.Add(EscapeKey(key));
                cost += keyCost + 1;
            } else if (const std::optional<int32_t> unchangedCost = AddChange(key, value, *newValue)) {
                // An unchanged entry saves its key and value, and 4 characters for two quotes, the
                // colon and the comma.
                cost -= keyCost + 4 + *unchangedCost;
            } else if (newValue->IsDictionary() && !value.IsDictionary()) {
                // AddWhole has put a "=" before the key, which the plain new value would not need.
                ++cost;
            }
        }
        // An empty list of deletions must not be added, or HasChanges would report equal
        // dictionaries as changed.
        if (!deletions.IsEmpty()) {
            overlay.Add(deleteKey, deletions);
            cost += 6;
        }
    }

    void Compare(const List &from, const List &to) {
        const size_t common = std::min(from.Count(), to.Count());
        for (size_t index = 0; index < common; ++index) {
            const std::optional<int32_t> unchangedCost = AddChange(ToText(index), from[index], to[index]);
            // An equal item saves its text and a comma: for [1,2] on both sides the cost is -4.
            cost += unchangedCost ? -(1 + *unchangedCost) : 3;
        }
        if (from.Count() == to.Count())
            return;
        cost += 6;
        if (to.Count() < from.Count()) {
            overlay.Add(truncateKey, int32_t(to.Count()));
            return;
        }
        const List appended;
        for (const Value &item : to.Items().subspan(common))
            appended.Add(item);
        overlay.Add(appendKey, appended);
    }

    // Adds the change to the overlay, and returns nullopt. For equal values, returns the length of the text that the
    // overlay saves by leaving the value out.
    std::optional<int32_t> AddChange(std::string_view key, const Value &from, const Value &to) {
        if ((from.IsDictionary() && to.IsDictionary()) || (from.IsList() && to.IsList())) {
            const OverlayNode child(from, to, depth + 1);
            // The cost of an empty overlay is 1 minus the length of the whole value, so this gives
            // the length back. For {"a":5} on both sides the cost is -6, and the result 7 is the
            // length of that text.
            if (!child.HasChanges())
                return 1 - child.cost;
            // From [1,2,3] to [1,5] the cost is -2 for the equal item, 3 for the changed one and 6
            // for the cut. The sum of 7 is not below 0, so the list is written whole.
            if (child.cost < 0) {
                // The plain key tells LayOverDictionary and LayOverList to merge this dictionary
                // into the old value, even if that is a list.
                overlay.Add(EscapeKey(key), child.overlay);
                cost += child.cost;
                return std::nullopt;
            }
        } else if (from == to) {
            return CostOf(to);
        }
        AddWhole(key, to);
        return std::nullopt;
    }

    // A dictionary needs the "=", since under its plain key it would be taken for an overlay of
    // the old value. The key after the "=" is not escaped, and is not unescaped when the overlay
    // is applied.
    void AddWhole(std::string_view key, const Value &value) {
        overlay.Add(value.IsDictionary() ? replaceMark + std::string(key) : EscapeKey(key), value);
    }

    const int depth;
    const Dictionary overlay;
    int32_t cost = 0;
};

void LayOverDictionary(const Dictionary &target, std::string_view key, const Value &value) {
    // Only the bare "-" is the list of deletions. A real key of that name arrives as "\-" and
    // reaches the branches below.
    if (key == deleteKey) {
        for (const Value &deleted : value.AsList())
            target.Remove(UnescapeKey(deleted.AsText()));
    } else if (key.starts_with(replaceMark)) {
        // Stores the value itself, not a copy, so later changes inside it show in the overlay,
        // too.
        target.Set(key.substr(1), value);
    } else if (Value *own = target.Find(UnescapeKey(key)); own && value.IsDictionary()) {
        LayOverlay(*own, value.AsDictionary());
    } else {
        target.Set(UnescapeKey(key), value);
    }
}

void LayOverList(const List &target, std::string_view key, const Value &value) {
    if (key == truncateKey) {
        // A negative length becomes huge as a size_t, and is refused like any other that exceeds
        // the list.
        const size_t length = size_t(Convert<int32_t>(value));
        if (length > target.Count())
            throw OutOfRangeError("A list of " + ToText(target.Count()) + " cannot be cut to " + ToText(length));
        target.Resize(length);
    } else if (key == appendKey) {
        for (const Value &item : value.AsList())
            target.Add(item);
    } else if (key.starts_with(replaceMark)) {
        target[size_t(Parse<int32_t>(key.substr(1)))] = value;
    } else if (Value &own = target[size_t(Parse<int32_t>(key))]; value.IsDictionary()) {
        LayOverlay(own, value.AsDictionary());
    } else {
        own = value;
    }
}

}

// The root counts as depth 1, and each child node as one more.
Dictionary MakeOverlay(const Dictionary &from, const Dictionary &to) { return OverlayNode(from, to, 1).AsOverlay(); }

void LayOverlay(const Value &target, const Dictionary &overlay) {
    for (const auto &[key, value] : overlay) {
        if (target.IsDictionary())
            LayOverDictionary(target.AsDictionary(), key, value);
        else if (target.IsList())
            LayOverList(target.AsList(), key, value);
    }
}

}
