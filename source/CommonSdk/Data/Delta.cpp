#include "CommonSdk/Data/Delta.h"

#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"

#include <algorithm>
#include <cmath>

namespace Kelvane::CommonSdk {

namespace {

bool IsInvalidNumber(const Value &value) { return value.Is<double>() && !std::isfinite(value.Get<double>()); }

// Whether both are null or one and the same object.
bool IsSame(const Value &a, const Value &b) {
    if (a.Kind() != b.Kind())
        return false;
    switch (a.Kind()) {
    case ValueKind::Null:
        return true;
    case ValueKind::List:
        return a.AsList() == b.AsList();
    case ValueKind::Dictionary:
        return a.AsDictionary() == b.AsDictionary();
    case ValueKind::Object:
        return a == b;
    default:
        return false;
    }
}

// Returns the number in a type that holds every integer and every double exactly.
long double ToNumber(const Value &value) {
    if (value.Is<uint64_t>())
        return value.Get<uint64_t>();
    if (value.Is<float>() || value.Is<double>())
        return Convert<double>(value);
    return Convert<int64_t>(value);
}

// Whether the delta's receiver reads both values as equal. 5 equals 5.0, and the old number 5 equals the new text "5",
// but not the other way round.
bool ValuesEqual(const Value &oldValue, const Value &newValue) {
    if (oldValue.IsText() || newValue.Is<bool>() || newValue.Kind() == ValueKind::Enum)
        return oldValue == newValue;
    if (oldValue.Kind() >= ValueKind::Text || oldValue.IsNull())
        return false;
    if (newValue.IsText())
        return Convert<std::string>(oldValue) == newValue.AsText();
    if (newValue.Is<float>())
        return Convert<float>(oldValue) == newValue.Get<float>();
    return newValue.IsNumber() && ToNumber(oldValue) == ToNumber(newValue);
}

class DeltaBuilder {
public:
    explicit DeltaBuilder(void (*report)(const std::string &message)) : report(report) {}

    List Build(const Dictionary &o1, const Dictionary &o2) {
        CompareDictionaries(o1, o2);
        return delta;
    }

private:
    // Adds a key or index to the path for as long as the object exists.
    class Step {
    public:
        Step(DeltaBuilder &builder, std::string_view key) : Step(builder) {
            if (builder.depth > 1)
                builder.path += '.';
            for (const char character : key) {
                if (character == '.')
                    builder.path += '\\';
                builder.path += character;
            }
        }
        Step(DeltaBuilder &builder, size_t index) : Step(builder) { builder.path += "[" + ToText(index) + "]"; }
        ~Step() {
            --builder.depth;
            builder.path.resize(length);
        }

    private:
        explicit Step(DeltaBuilder &builder) : builder(builder), length(builder.path.size()) {
            Json::CheckDepth(++builder.depth);
        }

        DeltaBuilder &builder;
        const size_t length;
    };

    void CompareDictionaries(const Dictionary &before, const Dictionary &after) {
        const size_t start = delta.Count();
        bool hasDescended = false;
        for (const auto &[key, value] : before) {
            if (const Value *newValue = after.Find(key))
                hasDescended |= Compare(WithoutInvalid(value, "", key), *newValue, key, key);
            else if (!WithoutInvalid(value, "", key).IsNull())
                AddRemoval(key);
        }
        for (const auto &[key, value] : after)
            if (!before.Has(key) && !value.IsNull() && !IsInvalidNumber(value))
                AddValue(key, value);

        // A dictionary with as many changes as entries is sent as a whole, which is shorter. The root is always sent as
        // single changes.
        const size_t count = before.Count();
        if (hasDescended || depth == 0 || count < 2 || delta.Count() - start < count)
            return;
        delta.Resize(start);
        delta.Add(List{path, after});
    }

    // `key` is only for messages: the key under which the list is stored, or, if it lies in other lists, the key of the
    // outermost one.
    void CompareLists(const List &before, const List &after, std::string_view key) {
        for (size_t index = 0; index < after.Count(); ++index) {
            if (index < before.Count())
                Compare(WithoutInvalid(before[index], " array", key), after[index], index, key);
            else if (!IsInvalidNumber(after[index]))
                AddValue(index, after[index]);
        }
        if (after.Count() < before.Count())
            AddRemoval(after.Count());
    }

    // If both are containers of the same kind, compares their members and returns true.
    template <typename Name>
    bool Compare(const Value &before, const Value &after, Name name, std::string_view key) {
        if (IsSame(before, after))
            return false;
        if (before.IsDictionary() && after.IsDictionary()) {
            const Step step(*this, name);
            CompareDictionaries(before.AsDictionary(), after.AsDictionary());
            return true;
        }
        if (before.IsList() && after.IsList()) {
            const Step step(*this, name);
            CompareLists(before.AsList(), after.AsList(), key);
            return true;
        }
        if (!IsInvalidNumber(after) && !ValuesEqual(before, after))
            AddValue(name, after);
        return false;
    }

    template <typename Name>
    void AddValue(Name name, const Value &value) {
        const Step step(*this, name);
        delta.Add(List{path, value});
    }
    template <typename Name>
    void AddRemoval(Name name) {
        const Step step(*this, name);
        delta.Add(List{path});
    }

    const Value &WithoutInvalid(const Value &old, std::string_view place, std::string_view key) const {
        static const Value none;
        if (!IsInvalidNumber(old))
            return old;
        report(Format("Detected invalid number in delta{0}: {1}", place, key));
        return none;
    }

    void (*const report)(const std::string &message);
    const List delta;
    std::string path;
    int depth = 0;
};

}

List BuildDelta(const Dictionary &o1, const Dictionary &o2, void (*report)(const std::string &message)) {
    return DeltaBuilder(report).Build(o1, o2);
}

std::vector<std::string> KeysFromDelta(const List &list) {
    const auto isChange = [](const Value &item) {
        return item.IsList() && item.AsList().Count() <= 2 && (item.AsList().IsEmpty() || item.AsList()[0].IsText());
    };
    std::vector<std::string> keys;
    if (std::ranges::all_of(list.Items(), isChange))
        for (const Value &change : list)
            keys.emplace_back(change.AsList()[0].AsText());
    return keys;
}

void MergeInto(const Dictionary &merged, const Dictionary &value, const Dictionary &into) {
    for (const auto &[key, added] : value) {
        Value &place = merged.Slot(key);
        const Value *own = into.Find(key);
        if (!own || (own->IsDictionary() && !added.IsDictionary())) {
            place = added;
        } else if (own->IsDictionary()) {
            MergeInto(place.AsDictionary(), added.AsDictionary(), own->AsDictionary());
        } else if (own->IsList()) {
            const List joined;
            for (const Value &item : own->AsList())
                joined.Add(item);
            for (const Value &item : added.IsList() ? added.AsList() : List{added})
                joined.Add(item);
            place = joined;
        }
    }
}

Dictionary KeyUtils::DiffKeys(const Dictionary &obj1, const Dictionary &obj2) {
    const Dictionary keys;
    for (const auto &[key, value] : obj1)
        if (!obj2.Has(key))
            keys.Add(key, 1);
    return keys;
}

Dictionary KeyUtils::CommonKeys(const Dictionary &obj1, const Dictionary &obj2) {
    const Dictionary keys;
    for (const auto &[key, value] : obj1)
        if (obj2.Has(key))
            keys.Add(key, 1);
    return keys;
}

}
