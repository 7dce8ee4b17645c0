/*
 * Tells the rest of the program how to get, set, read, write, copy and look inside a field of a
 * built-in type, given only the field's address. BuiltInFieldType is the way in: it looks up a
 * type in a table that is built at the first call. Three templates fill the table: plain values
 * convert directly, trees of values are cloned and can be walked element by element, and types
 * with a short file form go through FileForm. Each FileForm has a Read and a Write, and what Write
 * returns must be something that Read accepts.
 */
#include "Foundation/Curve.h"
#include "Foundation/Describe.h"
#include "Foundation/Geometry.h"
#include "Foundation/Json.h"
#include "Foundation/Object.h"
#include "Foundation/Suggestions.h"

#include <typeindex>

namespace Foundation::Detail {

namespace {

// Booleans, numbers and texts, which have the same form in files as in running code.
template <typename T>
class SimpleField final : public FieldType {
public:
    SimpleField() : FieldType(typeid(T)) {}

    Value Get(const void *place) const override { return As<T>(place); }
    // If the conversion throws, the field keeps its old value, since the assignment comes last.
    void Set(void *place, const Value &value) const override { As<T>(place) = Convert<T>(value); }
    void Copy(void *to, const void *from, CopyContext &) const override { As<T>(to) = As<T>(from); }
};

// Values, lists and dictionaries. Read and Copy clone them, since an assignment would share their content.
template <typename T>
class TreeField final : public FieldType {
public:
    TreeField() : FieldType(typeid(T)) {}

    // Hands out the field's own tree rather than a clone, so whoever changes the result changes
    // the field.
    Value Get(const void *place) const override { return As<T>(place); }
    void Set(void *place, const Value &value) const override { As<T>(place) = Convert<T>(value); }
    // Copies the tree that is read: RememberedTexts may keep the original, which must not change.
    bool Read(void *place, const Value &value, ReadContext &context) const override {
        return FieldType::Read(place, value.Clone(), context);
    }
    // A Value that holds an object is not cloned: the context supplies the object that the copy
    // has to refer to. Anything else is cloned as a tree, so that the two fields share nothing
    // that can be changed through either.
    void Copy(void *to, const void *from, CopyContext &context) const override {
        // Wrapping the field in a Value lets the same code serve Value, List and Dictionary.
        const Value tree = As<T>(from);
        const Ref<Object> *object = tree.Unbox<Ref<Object>>();
        As<T>(to) = Convert<T>(object ? ToValue(context.CopyOf(object->Get())) : tree.Clone());
    }

    // An empty list or dictionary gives 0, while a value that can't have elements gives nullopt,
    // so callers can tell the two apart.
    std::optional<size_t> Count(const void *place) const override {
        const Value tree = As<T>(place);
        return tree.IsList()         ? std::optional(tree.AsList().Count())
               : tree.IsDictionary() ? std::optional(tree.AsDictionary().Count())
                                     : std::nullopt;
    }
    Place ElementAt(void *place, size_t index) const override {
        const Value tree = As<T>(place);
        // The address stays good after the local tree is gone, because tree is only a second
        // handle to the content that the field itself holds. An index past the end, or a value
        // that isn't a list, gives an empty Place.
        if (tree.IsList() && index < tree.AsList().Count())
            return {&tree.AsList()[index], &FieldType::Of<Value>()};
        return {};
    }
    Place ElementUnder(void *place, const Value &key) const override {
        const Value tree = As<T>(place);
        // Find returns null for a key that isn't there. The Place then has a type but no address,
        // so the address is what tells whether the element exists.
        if (tree.IsDictionary() && key.IsText())
            return {tree.AsDictionary().Find(key.AsText()), &FieldType::Of<Value>()};
        return {};
    }
    Instance ObjectIn(void *place) const override {
        const Value tree = As<T>(place);
        const Ref<Object> *object = tree.Unbox<Ref<Object>>();
        // A null reference and a value that holds no object both give an empty Instance.
        return object && *object ? Instance::Of(**object) : Instance();
    }
};

// Reads and writes a type that has a short form of its own in files.
template <typename T>
struct FileForm;

template <typename T>
class FormField final : public FieldType {
public:
    FormField() : FieldType(typeid(T)) {}

    // Running code gets the whole T in a box; the short form appears only in Write. Get(place) of
    // a Vector3 is thus a boxed Vector3, while Write gives the list [x, y, z].
    Value Get(const void *place) const override { return Value::Box(T(As<T>(place))); }
    void Set(void *place, const Value &value) const override {
        // Accepts both forms: a boxed T, as Get returns it, is copied, and anything else is parsed
        // as the form used in files. Read may throw, which leaves the field unchanged.
        const T *boxed = value.Unbox<T>();
        As<T>(place) = boxed ? *boxed : FileForm<T>::Read(value);
    }
    Value Write(const void *place, WriteContext &) const override { return FileForm<T>::Write(As<T>(place)); }
    void Copy(void *to, const void *from, CopyContext &) const override { As<T>(to) = As<T>(from); }
};

// Both bounds are inclusive. Callers can index the result up to least - 1 without a further check.
const List ReadItems(const Value &value, size_t least, size_t most) {
    const List items = value.AsList();
    if (!items || items.Count() < least || items.Count() > most)
        throw FormatError("Expected a list of " + Convert<std::string>(most) + " elements");
    return items;
}

// Writes a record of numbers as a list: [x, y, z].
template <typename T, auto... components>
struct NumbersForm {
    // The fold over the comma operator runs from left to right, so items are assigned in the order
    // of the template arguments: for Rect, [1, 2, 30, 40] gives x = 1, y = 2, width = 30, height =
    // 40. Each number is converted to the type of its own component.
    static T Read(const Value &value) {
        const List items = ReadItems(value, sizeof...(components), sizeof...(components));
        T record;
        size_t i = 0;
        ((record.*components = Convert<std::remove_reference_t<decltype(record.*components)>>(items[i++])), ...);
        return record;
    }
    static Value Write(const T &record) { return List{record.*components...}; }
};

// The order of the members in these lists is the order in files. Changing it would silently give
// existing files another meaning.
template <>
struct FileForm<Vector2> : NumbersForm<Vector2, &Vector2::x, &Vector2::y> {};
template <>
struct FileForm<Vector3> : NumbersForm<Vector3, &Vector3::x, &Vector3::y, &Vector3::z> {};
template <>
struct FileForm<Vector4> : NumbersForm<Vector4, &Vector4::x, &Vector4::y, &Vector4::z, &Vector4::w> {};
template <>
struct FileForm<Vector2Int> : NumbersForm<Vector2Int, &Vector2Int::x, &Vector2Int::y> {};
template <>
struct FileForm<Vector3Int> : NumbersForm<Vector3Int, &Vector3Int::x, &Vector3Int::y, &Vector3Int::z> {};
template <>
struct FileForm<Rect> : NumbersForm<Rect, &Rect::x, &Rect::y, &Rect::width, &Rect::height> {};
template <>
struct FileForm<RectInt> : NumbersForm<RectInt, &RectInt::x, &RectInt::y, &RectInt::width, &RectInt::height> {};

// Designers write rotations as Euler angles, [x, y, z] in degrees; four numbers are the quaternion itself.
template <>
struct FileForm<Quaternion> {
    using Components = NumbersForm<Quaternion, &Quaternion::x, &Quaternion::y, &Quaternion::z, &Quaternion::w>;

    // The count decides the form: [0, 90, 0] is a turn of 90 degrees about y, and [0, 0, 0, 1] is
    // taken as x, y, z, w. Any other count is an error.
    static Quaternion Read(const Value &value) {
        return ReadItems(value, 3, 4).Count() == 3 ? Quaternion::Euler(FileForm<Vector3>::Read(value))
                                                   : Components::Read(value);
    }
    // Writes four numbers even if the file had angles, so that saving and loading doesn't convert
    // the rotation to angles and back.
    static Value Write(const Quaternion &rotation) { return Components::Write(rotation); }
};

// A colour is written as "#RRGGBBAA" or by its name. One that is brighter than a screen can show is [r, g, b, a].
template <>
struct FileForm<Color> {
    using Components = NumbersForm<Color, &Color::r, &Color::g, &Color::b, &Color::a>;

    static Color Read(const Value &value) {
        if (!value.IsText())
            return Components::Read(value);
        if (const std::optional<Color> color = Color::TryParse(value.AsText()))
            return *color;
        throw FormatError("There is no colour " + Json::Stringify(value));
    }
    static Value Write(const Color &color) {
        // The text is used only if it reads back as an equal colour. With a red of 2, which two
        // hexadecimal digits can't hold, the comparison fails and the list [2, g, b, a] is written
        // instead.
        const Value text = ToText(color);
        return Read(text) == color ? text : Components::Write(color);
    }
};

template <>
struct FileForm<Color32> {
    // Goes through Color by implicit conversion, so a list has the components of a Color, in the
    // scale of Color.
    static Color32 Read(const Value &value) { return FileForm<Color>::Read(value); }
    static Value Write(const Color32 &color) { return FileForm<Color>::Write(color); }
};

template <>
struct FileForm<Bounds> {
    // Two nested lists, the centre first and then the extents: [[0, 1, 0], [2, 1, 2]].
    static Bounds Read(const Value &value) {
        const List items = ReadItems(value, 2, 2);
        return {FileForm<Vector3>::Read(items[0]), FileForm<Vector3>::Read(items[1])};
    }
    static Value Write(const Bounds &bounds) {
        return List{FileForm<Vector3>::Write(bounds.center), FileForm<Vector3>::Write(bounds.extents)};
    }
};

template <typename T>
Value WriteEach(const std::vector<T> &items, Value (*write)(const T &item)) {
    List list;
    for (const T &item : items)
        list.Add(write(item));
    return list;
}

// A missing entry means Clamp, so a file may give only one of the two wraps.
CurveWrap ReadWrap(const Value *name) {
    if (!name)
        return CurveWrap::Clamp;
    if (const std::optional<CurveWrap> wrap = ParseEnum<CurveWrap>(name->AsText()))
        return *wrap;
    throw FormatError("There is no CurveWrap " + Json::Stringify(*name));
}

// A list of keys: [time, value] for a smooth one, or [time, value, inTangent, outTangent]. A curve that goes on beyond
// its keys is an object with these "keys", "preWrap" and "postWrap".
template <>
struct FileForm<AnimationCurve> {
    // A bare list leaves the wraps as a new AnimationCurve has them. Write uses that form when
    // both are Clamp, so the two agree only while Clamp is the default of the class.
    static AnimationCurve Read(const Value &value) {
        if (!value.IsDictionary())
            return ReadKeys(value);
        const Dictionary fields = value.AsDictionary();
        AnimationCurve curve = ReadKeys(fields["keys"]);
        curve.SetPreWrap(ReadWrap(fields.Find("preWrap")));
        curve.SetPostWrap(ReadWrap(fields.Find("postWrap")));
        return curve;
    }
    static Value Write(const AnimationCurve &curve) {
        // All four numbers are written for every key, so a key that was read as smooth comes back
        // with the tangents computed for it as fixed numbers.
        const Value keys = WriteEach<Keyframe>(curve.Keys(), [](const Keyframe &key) -> Value {
            return List{key.time, key.value, WriteTangent(key.inTangent), WriteTangent(key.outTangent)};
        });
        if (curve.PreWrap() == CurveWrap::Clamp && curve.PostWrap() == CurveWrap::Clamp)
            return keys;
        return Dictionary{{"keys", keys}, {"preWrap", NameOf(curve.PreWrap())}, {"postWrap", NameOf(curve.PostWrap())}};
    }

private:
    // Adds all keys first and smooths afterwards, when each key's neighbours are in place. In [[0,
    // 0], [1, 5, 0, 0], [2, 3]] the times 0 and 2 are remembered and smoothed, while the key at 1
    // keeps its tangents of 0.
    static AnimationCurve ReadKeys(const Value &value) {
        AnimationCurve curve;
        std::vector<float> smoothTimes;
        for (const Value &item : value.AsList()) {
            const List numbers = ReadItems(item, 2, 4);
            Keyframe key{Convert<float>(numbers[0]), Convert<float>(numbers[1])};
            if (numbers.Count() == 4) {
                key.inTangent = Convert<float>(numbers[2]);
                key.outTangent = Convert<float>(numbers[3]);
            } else
                smoothTimes.push_back(key.time);
            curve.AddKey(key);
        }
        // Keys are matched by time, not by their position in the file, so this doesn't depend on
        // where AddKey puts them. Comparing floats exactly works because both sides come from the
        // same converted number.
        for (size_t i = 0; i < curve.Keys().size(); ++i)
            if (std::ranges::find(smoothTimes, curve.Keys()[i].time) != smoothTimes.end())
                curve.SmoothTangents(i);
        return curve;
    }
    // An infinite tangent, which makes the curve jump, is written as a text, since JSON has no such number.
    static Value WriteTangent(float tangent) {
        // ReadKeys needs no special case for the text, since Convert turns it back into a float.
        return std::isinf(tangent) ? Value(Convert<std::string>(tangent)) : Value(tangent);
    }
};

// A gradient is written as {"colors": [[time, colour], ...], "alphas": [[time, alpha], ...]}.
template <>
struct FileForm<Gradient> {
    // The "alphas" may be left out, which gives a gradient without alpha keys. Colours take every
    // form that FileForm<Color> reads, so [0, "#FF0000FF"] and [0, [2, 0, 0, 1]] are both valid
    // keys.
    static Gradient Read(const Value &value) {
        const Dictionary fields = value.AsDictionary();
        std::vector<Gradient::ColorKey> colors;
        for (const Value &item : fields["colors"].AsList()) {
            const List key = ReadItems(item, 2, 2);
            colors.push_back({Convert<float>(key[0]), FileForm<Color>::Read(key[1])});
        }
        std::vector<Gradient::AlphaKey> alphas;
        if (const Value *items = fields.Find("alphas"))
            for (const Value &item : items->AsList()) {
                const List key = ReadItems(item, 2, 2);
                alphas.push_back({Convert<float>(key[0]), Convert<float>(key[1])});
            }
        return {std::move(colors), std::move(alphas)};
    }
    static Value Write(const Gradient &gradient) {
        return Dictionary{
            {"colors", WriteEach<Gradient::ColorKey>(gradient.ColorKeys(),
                                                     [](const Gradient::ColorKey &key) -> Value {
                                                         return List{key.time, FileForm<Color>::Write(key.color)};
                                                     })},
            {"alphas", WriteEach<Gradient::AlphaKey>(gradient.AlphaKeys(), [](const Gradient::AlphaKey &key) -> Value {
                 return List{key.time, key.alpha};
             })}};
    }
};

// The elements of a std::vector<bool> have no address, so it is read and written as a whole.
template <>
struct FileForm<std::vector<bool>> {
    static std::vector<bool> Read(const Value &value) {
        std::vector<bool> flags;
        // Null is read as an empty list.
        for (const Value &item : value.IsNull() ? List() : value.AsList())
            flags.push_back(Convert<bool>(item));
        return flags;
    }
    static Value Write(const std::vector<bool> &flags) {
        List items;
        for (const bool flag : flags)
            items.Add(flag);
        return items;
    }
};

template <>
struct FileForm<const Type *> {
    // Tries the full name first, then the short one, which must belong to exactly one class:
    // "Sprite" finds "Hostside.Sprite" unless another namespace has a Sprite too. Null counts as
    // an empty name and is no error.
    static const Type *Read(const Value &value) {
        const std::string_view name = value.IsNull() ? "" : value.AsText();
        const Type *const type = Type::Find(name);
        if (type || name.empty())
            return type;
        // The name without its namespace is enough, as in an object's "type".
        const std::vector<const Type *> named = TypesNamed(name);
        if (named.size() == 1)
            return named.front();
        if (!named.empty())
            throw FormatError("Write the full name, such as " + named.front()->FullName() +
                              ": several classes have this one");
        std::vector<std::string_view> names;
        // Suggestions compare like with like: a misspelt "Sprit" is held against short names, and
        // "Hostside.Sprit" against full ones.
        for (const Type *const known : NamedTypes())
            names.push_back(name.find('.') == name.npos ? known->Name() : known->FullName());
        throw FormatError("There is no class " + Json::Stringify(value) + SuggestionFrom(names, name));
    }
    // Writes the full name, so that the file stays unambiguous if another namespace later gets a
    // class of the same short name.
    static Value Write(const Type *type) { return type ? Value(type->FullName()) : Value(); }
};

template <template <typename> typename Field, typename... Types>
struct FieldsOf {
    // Creates one field type for each listed type. If a type is listed twice, emplace keeps the
    // first entry.
    static void AddTo(std::unordered_map<std::type_index, const FieldType *> &fields) {
        (fields.emplace(typeid(Types), new Field<Types>), ...);
    }
};

}

// To support another type with a form of its own, specialise FileForm above and add the type to
// the FormField list. A type that isn't in the table makes at() throw std::out_of_range.
const FieldType &BuiltInFieldType(const std::type_info &info) {
    static const auto &fields = []() -> const auto & {
        // The table and its field types are never deleted, so the references handed out stay valid
        // even while static objects are destroyed at exit.
        auto &all = *new std::unordered_map<std::type_index, const FieldType *>;
        // On some platforms int64_t is long and on others long long, so the long long types are
        // listed as well. Where they are the same type, the second entry has no effect.
        FieldsOf<SimpleField, bool, int8_t, uint8_t, int16_t, uint16_t, int32_t, uint32_t, int64_t, uint64_t, long long,
                 unsigned long long, float, double, std::string>::AddTo(all);
        FieldsOf<TreeField, Value, List, Dictionary>::AddTo(all);
        FieldsOf<FormField, Vector2, Vector3, Vector4, Vector2Int, Vector3Int, Rect, RectInt, Quaternion, Bounds, Color,
                 Color32, AnimationCurve, Gradient, std::vector<bool>, const Type *>::AddTo(all);
        return all;
    }();
    return *fields.at(info);
}

}

namespace Foundation {

// ReadWrap and the curve's Write go by these names, so they are part of the file format: renaming
// one would make files that use it fail to load.
DESCRIBED_ENUM(CurveWrap, "Foundation.CurveWrap", {"Clamp", CurveWrap::Clamp}, {"Loop", CurveWrap::Loop},
               {"PingPong", CurveWrap::PingPong})

}
