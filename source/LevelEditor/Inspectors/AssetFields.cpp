/*
 * Turns the fields of an asset into a flat list of rows that can be edited, and writes edited
 * values back into the asset. Show remembers the asset and its file, and Refresh lets a Builder
 * walk through the fields and replace the rows. A row carries an AssetRow with its path, its place
 * in memory and, if it holds a value, a function that writes it. Write takes over one edited
 * value, while Add, Duplicate, Remove and Move change entries; all of them refresh afterwards.
 * Since a refresh makes earlier rows and places outdated, results are handed on as paths. A
 * refused change leaves its reason in `problem`.
 */
#include "LevelEditor/Inspectors/AssetFields.h"

#include "CommonSdk/Settings/ObjectEditor.h"
#include "Foundation/ContentText.h"
#include "Foundation/FieldKinds.h"
#include "Foundation/Json.h"
#include "Foundation/Numbers.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Scene/Template.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Fields/DatedTime.h"
#include "LevelEditor/Fields/EnablableItemInfo.h"
#include "LevelEditor/Fields/GenericDataEditors.h"
#include "LevelEditor/Fields/TextChoices.h"
#include "LevelEditor/Fields/TextLines.h"
#include "LevelEditor/Files/AssetStore.h"

namespace LevelEditor {

using Foundation::Detail::EnumField;
using Foundation::Detail::ListField;
using Foundation::Detail::MapField;
using Foundation::Detail::OptionalField;
using Foundation::Detail::OwnerField;
using Foundation::Detail::RecordField;
using Foundation::Detail::ReferenceField;
using Kelvane::CommonSdk::ObjectEditorProperty;
using Norvex::IconList;

// Whether rows are unfolded, by the full name of the asset's class and the path of the row.
static constinit ProcessWide<std::map<std::string, std::map<std::string, bool>, std::less<>>> openParts;

// Splits a field's name into words, and capitalizes the first. A capital begins a word if the
// character before it isn't a capital, or if a small letter follows. So "movesLeft" becomes "Moves
// left", and in "HPBar" the space goes before the "B", which gives "HP bar". An underscore becomes
// a space.
std::string ReadableName(std::string_view name) {
    std::string text;
    for (size_t i = 0; i < name.size(); ++i) {
        const bool isUpper = name[i] >= 'A' && name[i] <= 'Z';
        const bool endsWord = i > 0 && (name[i - 1] < 'A' || name[i - 1] > 'Z');
        const bool beginsWord = i + 1 < name.size() && name[i + 1] >= 'a' && name[i + 1] <= 'z';
        if (isUpper && i > 0 && name[i - 1] != ' ' && (endsWord || beginsWord))
            text += ' ';
        // Abbreviations keep their capitals: "maxHP" becomes "Max HP".
        text += isUpper && i > 0 && beginsWord ? char(name[i] + 32) : name[i] == '_' ? ' ' : name[i];
    }
    if (!text.empty() && text[0] >= 'a' && text[0] <= 'z')
        text[0] = char(text[0] - 32);
    return text;
}

// The inspector's own copies of the file's assets; empty if the file is null.
static const std::vector<EditedFile::Part> &PartsOf(const EditedFile *file) {
    // The function returns a reference, so the empty list has to outlive the call.
    static const std::vector<EditedFile::Part> none;
    return file ? file->Parts() : none;
}

// Converts between objects and the names by which the edited file refers to them.
class AssetFields::Names final : public ReadContext, public WriteContext {
public:
    explicit Names(const EditedFile *file) : file(file) {}

    Object *FindReference(const Value &reference, const Type &wanted) override {
        // ReferenceTo passes on an object without a name as the object itself. Accepting it here
        // lets such a reference survive being written and read back.
        if (const auto *const object = reference.Unbox<Ref<Object>>())
            return object->Get();
        // Anything that is neither an object nor text counts as an empty name, which gives null
        // without a report.
        const std::string name = reference.IsText() ? std::string(reference.AsText()) : "";
        // A name with "#" stands for a part of the edited file, so the search stays among the
        // inspector's own copies. A part that isn't found gives null without a report.
        if (file && name.starts_with('#'))
            return file->Find(name.substr(1)).Get();
        // The file's main asset is also taken from the edited copies. The loader, which is asked
        // next, would look outside of them.
        if (file && file->Main() && file->Main()->Identifier() == name)
            return file->Main().Get();
        Object *const found = name.empty() ? nullptr : AssetStore::Current().Loader().LoadAs(name, wanted);
        if (!found && !name.empty())
            Report("There is no " + std::string(wanted.Name()) + " \"" + name + "\"");
        return found;
    }
    // Returns the name that files use for the object, or the object itself if it has none.
    Value ReferenceTo(const Object &object) override {
        // A part's key takes precedence over its identifier, so references within a file stay
        // short. A part with an empty key is skipped and goes by its identifier below.
        for (const EditedFile::Part &part : PartsOf(file)) {
            if (static_cast<const Object *>(part.asset.Get()) == &object && !part.key.empty())
                return part.key;
        }
        const auto *const asset = dynamic_cast<const DataAsset *>(&object);
        return asset && !asset->Identifier().empty() ? Value(asset->Identifier())
                                                     : ToValue(const_cast<Object *>(&object));
    }
    // Keeps the first problem, as later ones may just follow from it. The callers take an empty
    // text as success.
    void Report(const std::string &text) override {
        if (problem.empty())
            problem = text;
    }

    std::string problem;

private:
    const EditedFile *file;
};

// The class that the reference field is declared for.
static const Type &WantedBy(const Place &reference) {
    // A field doesn't tell its class directly, so it is made to read a made-up name. In doing so
    // it asks this context for an object of the wanted class, which is noted. If it doesn't ask,
    // the class stays Object.
    struct Question final : ReadContext {
        Object *FindReference(const Value &, const Type &type) override {
            wanted = &type;
            return nullptr;
        }
        void Report(const std::string &) override {}
        const Type *wanted = &Type::Of<Object>();
    } question;
    // The trial read may change the reference, since it is answered with null. The old value is
    // therefore kept and put back.
    const Value before = reference.Get();
    reference.type->Read(reference.address, "?", question);
    reference.Set(before);
    return *question.wanted;
}

// The choices for a text field; null if any text may be typed.
static const TextChoices *ChoicesFor(const Marks &marks) {
    // If the field's mark names a source, the choices come from the first loaded configuration
    // whose class has a source of that name. Without such a mark, or before there is a workbench,
    // the choices marked on the field itself are used. A source that isn't found gives null, so
    // any text may be typed.
    const auto *const named = marks.Find<Kelvane::CommonSdk::ObjectEditorChoices>();
    const PexlarConfig *const workbench = named ? PexlarConfig::Instance() : nullptr;
    if (!workbench)
        return marks.Find<TextChoices>();
    for (const auto &config : workbench->configDB) {
        const auto *const sources = config ? Type::OfObject(*config).OwnMarks().Find<TextSources>() : nullptr;
        if (!sources)
            continue;
        for (const auto &[name, choices] : sources->choices) {
            if (name == named->Source)
                return &choices;
        }
    }
    return nullptr;
}

// --- The rows ---

class AssetFields::Builder {
public:
    // `open` refers to the entry for the asset's class, so assets of the same class share what is
    // unfolded. The entry is created on first use.
    explicit Builder(AssetFields &fields)
        : fields(fields), names(fields.file), open(openParts.Get()[Type::OfObject(*fields.asset).FullName()]) {}

    void Build() {
        // The fields of the last build are set aside, not dropped: Former finds them by path, so a
        // row that still exists can go on using its field.
        former = std::exchange(fields.byPath, {});
        fields.rows.clear();
        AddMembers(Instance::Of(*fields.asset), {});
    }

private:
    // Describes a row that is to be added: its path, texts and hints.
    struct Spot : FieldHints {
        // `path` identifies one row, including indices and keys, while `plainPath` leaves these
        // out: "waves[2].items" and "waves.items". The plain form is compared with the paths that
        // FindGathered collects.
        std::string path, plainPath;
        std::string label;
        std::string tooltip;
        int32_t depth = 0;
        bool isReadOnly = false;
        // The list or map that an entry stands in, and the entry's index or key there as text.
        // Both stay empty for a row that isn't within an entry's own row.
        Place container = {};
        std::string key = {};
    };

    // Adds rows for an object's fields in two steps. All visible fields are collected first,
    // because their marks can change the order, and then AddPlace is called for each, which comes
    // back here for nested objects.
    void AddMembers(Instance object, const Spot &above) {
        std::vector<std::pair<Spot, Place>> members;
        object.Class().ForEachField([&](const Foundation::Field &field) {
            const auto *const mark = field.marks.Find<ObjectEditorProperty>();
            // An asset's name isn't shown here: it is changed in the project's tree, together with the name of the file
            // or part.
            if (field.isState || (mark && mark->Hide) || field.declarer == &Type::Of<Object>())
                return;
            Spot spot;
            const std::string_view dot = above.path.empty() ? "" : ".";
            spot.path = Join("", {above.path, dot, field.name});
            spot.plainPath = Join("", {above.plainPath, dot, field.name});
            // The asset's own fields have depth 0. Rows below that depth follow directly after the
            // row that contains them, and Filter relies on this to tell what is nested in what.
            spot.depth = above.path.empty() ? 0 : above.depth + 1;
            spot.mark = mark ? *mark : ObjectEditorProperty();
            if (const auto *const lines = field.marks.Find<TextLines>())
                spot.lines = lines->Count;
            spot.isDated = field.marks.Find<DatedTime>() != nullptr;
            spot.choices = ChoicesFor(field.marks);
            // The choices of an EnablableItemInfo are marked on the list that it stands in, not on its own field.
            if (field.declarer == &Type::Of<EnablableItemInfo>())
                spot.choices = above.choices;
            // Read-only passes down: nothing within a read-only field can be edited, whatever the
            // marks of the inner fields say.
            spot.isReadOnly = above.isReadOnly || spot.mark.ReadOnly;
            spot.label = spot.mark.Label.empty() ? ReadableName(field.name) : std::string(spot.mark.Label);
            spot.tooltip = spot.mark.Tooltip;
            if (spot.tooltip.empty() && fields.tooltip)
                spot.tooltip = fields.tooltip(field.declarer->Name(), field.name);
            // Without a tooltip, the row shows how the field is called in files.
            if (spot.tooltip.empty())
                spot.tooltip = field.name;
            members.emplace_back(std::move(spot), object.At(field));
        });
        // The sort is stable, so fields with the same order number stay as they were declared.
        std::ranges::stable_sort(members, {}, [](const auto &member) { return member.first.mark.Order; });
        // Counts just the fields that are shown, so an asset with one list and several hidden
        // fields qualifies as well. Nested objects have a path above them and reset this.
        opensLists = above.path.empty() && members.size() == 1;
        for (const auto &[spot, place] : members)
            AddPlace(spot, place);
    }

    void AddPlace(Spot spot, const Place &place) {
        // Limits the recursion through nested objects: a row at depth 21 or more isn't added. Code
        // that looks up a row afterwards must expect that there is none.
        if (spot.depth > 20)
            return;
        if (fields.gathered.contains(spot.plainPath))
            spot.tooltip += "\nGathered from files in all folders. New entries are written there";
        const FieldType *const type = place.type;
        // A type with an editor of its own is caught before the general kinds, so that editor is
        // used even if the type is also a record or a list. It gets the former field, if there is
        // one, to go on with.
        if (const EditedType *const edited = EditedType::Find(type->Info()))
            AddBound(spot, place, edited->bind(place.address, spot, Former(spot.path)));
        else if (const auto *const list = dynamic_cast<const ListField *>(type))
            AddList(spot, place, *list);
        else if (const auto *const map = dynamic_cast<const MapField *>(type))
            AddMap(spot, place, *map);
        else if (const auto *const optional = dynamic_cast<const OptionalField *>(type))
            AddOptional(spot, place, *optional);
        else if (const auto *const owner = dynamic_cast<const OwnerField *>(type))
            AddOwned(spot, place, *owner);
        else if (dynamic_cast<const RecordField *>(type))
            AddRecord(spot, place);
        else if (dynamic_cast<const ReferenceField *>(type))
            AddReference(spot, place);
        else if (const auto *const choice = dynamic_cast<const EnumField *>(type))
            AddChoice(spot, place, *choice);
        else if (type->Info() == typeid(ObjectTree))
            AddTree(spot, place, place.Get());
        else
            AddAsText(spot, place);
    }

    // --- Rows that unfold ---

    // Adds a row that can be unfolded. Returns whether the rows within it are to be shown.
    bool AddHeader(const Spot &spot, const Place &place, std::string note, bool hasParts, bool isOpenAtFirst = false) {
        AssetRow &row = Add(spot, place, std::make_shared<GenericDataField<FieldNote>>(FieldNote{std::move(note)}));
        return Unfold(row, hasParts, isOpenAtFirst);
    }
    // Changes the row that was added last, so it must be called right after AddHeader, before any
    // other row follows.
    void SetNote(std::string text) {
        dynamic_cast<GenericDataField<FieldNote> &>(*fields.rows.back()).Value.text = std::move(text);
    }
    bool Unfold(AssetRow &row, bool hasParts, bool isOpenAtFirst = false) const {
        // Without a filter, the user's last choice counts, or else the default. With a filter,
        // each row that has parts is unfolded unless it was folded since the filter was set,
        // because Filter can only find rows that have been built. The stored choices aren't
        // touched by this.
        const auto known = open.find(row.path);
        row.unfolds = hasParts;
        if (!fields.filter.empty())
            row.isOpen = hasParts && !fields.folded.contains(row.path);
        else
            row.isOpen = hasParts && (known == open.end() ? isOpenAtFirst : known->second);
        return row.isOpen;
    }

    void AddRecord(const Spot &spot, const Place &place) {
        const Instance object = place.Object();
        bool hasParts = false;
        object.Class().ForEachField([&](const Foundation::Field &field) { hasParts = hasParts || !field.isState; });
        // The summary stands in for the fields while they are folded away. Once the record is
        // open, they speak for themselves and the note stays empty.
        if (!AddHeader(spot, place, "", hasParts, spot.depth == 0))
            SetNote(SummaryOf(place));
        else
            AddMembers(object, spot);
    }

    static std::string CountText(size_t count) {
        return count == 0 ? "empty" : count == 1 ? "1 entry" : ToText(count) + " entries";
    }
    // Returns the list's values if they are few and plain, or else only how many there are.
    std::string ListText(const Place &place, const ListField &list) {
        const size_t count = *list.Count(place.address);
        // Up to eight plain values are shown, such as "3, 5, 8". Nine numbers give "9 entries",
        // and so does a list in which a single entry is null, an object, a list or a dictionary.
        if (count == 0 || count > 8)
            return CountText(count);
        std::vector<std::string> texts;
        for (size_t i = 0; i < count; ++i) {
            const Value value = list.ElementType().Write(list.ElementAt(place.address, i).address, names);
            if (value.IsDictionary() || value.IsList() || value.IsObject() || value.IsNull())
                return CountText(count);
            texts.push_back(TextOf(value));
        }
        return Join(", ", texts);
    }

    void AddList(const Spot &spot, const Place &place, const ListField &list) {
        const size_t count = *list.Count(place.address);
        // The exchange clears the flag, so that lists further down don't open as well.
        const bool isOpen = AddHeader(spot, place, ListText(place, list), count > 0, std::exchange(opensLists, false));
        // An array has a fixed size, and the entries of a gathered list come from other files, so
        // neither gets new entries here.
        const bool mayGrow = !spot.isReadOnly && !list.IsArray() && !fields.gathered.contains(spot.plainPath);
        // Must be set before the elements are added, since Last would then be one of their rows.
        Last().mayGrow = mayGrow;
        if (!isOpen)
            return;
        for (size_t i = 0; i < count; ++i) {
            Spot element = EntryOf(spot, place, ToText(i));
            element.path = spot.path + "[" + ToText(i) + "]";
            element.label = "Element " + ToText(i);
            AddPlace(element, list.ElementAt(place.address, i));
            // Comes after AddPlace, because it looks up the row by its path.
            MarkEntry(element, mayGrow);
        }
    }

    void AddMap(const Spot &spot, const Place &place, const MapField &map) {
        std::vector<std::pair<std::string, void *>> entries;
        bool hasNamedKeys = true;
        // Collects the entries with their keys as text. A key that is written as an object has no
        // name that could be typed, and a single one of them is enough to rule out adding,
        // renaming and removing in this map.
        map.Walk(place.address, [&](const void *key, void *value) {
            const Value name = map.KeyType().Write(key, names);
            hasNamedKeys = hasNamedKeys && !name.IsObject();
            entries.emplace_back(TextOf(name), value);
        });
        // Two keys that are whole numbers are compared as numbers, so 2 comes before 10. As texts,
        // "10" would come first.
        const auto isBefore = [](const auto &a, const auto &b) {
            const auto x = TryParse<int64_t>(a.first), y = TryParse<int64_t>(b.first);
            return x && y ? *x < *y : a.first < b.first;
        };
        std::ranges::sort(entries, isBefore);
        const bool isOpen = AddHeader(spot, place, CountText(entries.size()), !entries.empty());
        Last().mayGrow = !spot.isReadOnly && hasNamedKeys;
        if (!isOpen)
            return;
        for (const auto &[name, value] : entries) {
            Spot entry = EntryOf(spot, place, name);
            entry.path = spot.path + "{" + name + "}";
            entry.label = name;
            // The index at which the entry's own row will stand. Its nested rows come after it, so
            // the index has to be noted beforehand.
            const size_t first = fields.rows.size();
            AddPlace(entry, {value, &map.ElementType()});
            MarkEntry(entry, !spot.isReadOnly && hasNamedKeys);
            AddKey(entry, first, map);
        }
    }

    // Adds a row for the entry's key, as the first one within the entry.
    void AddKey(const Spot &entry, size_t entryRow, const MapField &map) {
        AssetRow &row = const_cast<AssetRow &>(RowOf(*fields.rows[entryRow]));
        // An entry with a plain value has nothing to unfold by itself. It is made to unfold here,
        // so that its key gets a row. An entry that already unfolds shows the key together with
        // its other parts.
        if (!row.unfolds && !Unfold(row, true))
            return;
        if (!row.isOpen)
            return;
        Spot key = entry;
        key.path = entry.path + "/key";
        key.label = "Key";
        key.tooltip = "The name of this entry";
        key.depth = entry.depth + 1;
        // The renaming runs long after this Builder is gone. So it captures the AssetFields and
        // copies of the place and the names, but not the Builder.
        AssetFields &owner = fields;
        const Place container = entry.container;
        const std::string name = entry.key;
        // Cuts the key and the closing brace off the entry's path. From "prices{gold}", with 12
        // characters, 4 and 1 are taken away, which leaves "prices{". With the new key "silver"
        // this makes "prices{silver}".
        const std::string prefix = entry.path.substr(0, entry.path.size() - name.size() - 1);
        const auto rename = [&owner, container, name, prefix](const std::string &newName) {
            owner.ChangeEntries(container, [&](auto &entries) {
                // Keys must be unique: a second entry under the same key would replace the first
                // when the map is read back. A refused renaming leaves the entries as they are.
                const bool isTaken = std::ranges::any_of(entries, [&](auto &each) { return each.first == newName; });
                if (isTaken || newName.empty())
                    return owner.problem = "There is \"" + newName + "\" already", void();
                for (auto &each : entries) {
                    if (each.first == name)
                        each.first = newName;
                }
                // The row gets a new path, which the filter hasn't found yet. Noting it here keeps
                // the renamed entry in view.
                owner.found.insert(prefix + newName + "}");
            });
        };
        const auto *const choices = dynamic_cast<const EnumField *>(&map.KeyType());
        AddValue<std::string>(
            key, {}, [name] { return name; }, rename, choices ? ChoicesOf(*EnumType::Find(choices->Info())) : nullptr);
        // The key's row was added at the end. This moves it to directly after the entry's own row
        // and shifts the others down by one: entry, a, b, key becomes entry, key, a, b.
        std::rotate(fields.rows.begin() + ptrdiff_t(entryRow) + 1, fields.rows.end() - 1, fields.rows.end());
    }

    void AddOptional(const Spot &spot, const Place &place, const OptionalField &optional) {
        const auto has = [place, &optional] { return optional.ContentOf(place.address) != nullptr; };
        // The row is a checkbox for whether there is a value. Checking it creates the content, and
        // unchecking it removes the content along with all that was entered there.
        AddValue<bool>(spot, place, has, [place, &optional](bool isThere) {
            isThere ? void(optional.Make(place.address)) : optional.Reset(place.address);
        });
        if (!Unfold(Last(), has(), true))
            return;
        const Place content{optional.ContentOf(place.address), &optional.ContentType()};
        // The fields of a record are placed directly beneath the checkbox, without a level of
        // their own. Other content gets a single row called "Value".
        if (dynamic_cast<const RecordField *>(content.type))
            return AddMembers(content.Object(), spot);
        Spot value = spot;
        value.path += "/value";
        value.label = "Value";
        ++value.depth;
        AddPlace(value, content);
    }

    void AddOwned(const Spot &spot, const Place &place, const OwnerField &owner) {
        static constexpr std::string_view none = "None";
        // The classes are collected once per build for each declared class, and all rows with that
        // class share the list.
        std::shared_ptr<IconList> &choices = classes[&owner.Declared()];
        if (!choices) {
            std::vector<std::string> found{std::string(none)};
            for (const Type *const type : Type::AllDerivedFrom(owner.Declared())) {
                if (type->CanCreate())
                    found.emplace_back(type->Name());
            }
            // Besides "None", offers at least the declared class: AllDerivedFrom leaves out classes that aren't
            // registered by name.
            if (found.size() == 1 && owner.Declared().CanCreate())
                found.emplace_back(owner.Declared().Name());
            choices = Norvex::ChoicesOf(found);
        }
        const auto className = [place] {
            const Instance object = place.Object();
            return std::string(object ? object.Class().Name() : none);
        };
        const Type &declared = owner.Declared();
        // Finds the class again by the name that was chosen. The declared class is compared
        // separately, as it may be offered without being registered. For "None" no class is found,
        // and Make gets null.
        const auto make = [place, &owner, &declared](const std::string &name) {
            const Type *wanted = declared.Name() == name ? &declared : nullptr;
            for (const Type *const type : Type::AllDerivedFrom(declared)) {
                if (type->Name() == name && type->CanCreate())
                    wanted = type;
            }
            owner.Make(place.address, wanted);
        };
        AddValue<std::string>(spot, place, className, make, choices);
        const Instance object = place.Object();
        if (Unfold(Last(), bool(object), spot.depth == 0))
            AddMembers(object, spot);
    }

    // Shows an object tree of a template, as its file has it.
    void AddTree(Spot spot, const Place &place, const Value &tree) {
        // The tree is for viewing, so all its rows are read-only. They all carry the place of the
        // whole tree, as its inner values have no field of their own.
        spot.isReadOnly = true;
        if (tree.IsDictionary()) {
            const Dictionary entries = tree.AsDictionary();
            const Value *const name = entries.Find("name");
            if (!AddHeader(spot, place, name ? TextOf(*name) : "", entries.Count() > 0, spot.depth == 0))
                return;
            for (const auto &[key, value] : entries)
                AddTree(InTree(spot, "." + std::string(key), std::string(key)), place, value);
        } else if (tree.IsList() && std::ranges::any_of(tree.AsList(), &Value::IsDictionary)) {
            const List items = tree.AsList();
            if (!AddHeader(spot, place, CountText(items.Count()), items.Count() > 0))
                return;
            for (size_t i = 0; i < items.Count(); ++i)
                AddTree(InTree(spot, "[" + ToText(i) + "]", "Element " + ToText(i)), place, items[i]);
        } else {
            AddHeader(spot, place, TextOf(tree), false);
        }
    }
    static Spot InTree(const Spot &above, const std::string &step, std::string label) {
        Spot spot = above;
        spot.path += step;
        spot.label = std::move(label);
        spot.tooltip.clear();
        ++spot.depth;
        return spot;
    }

    // Prepares an entry's row. Marks and choices stand on the list's field, so the entries inherit
    // them, and the plain path stays that of the list. The caller still has to set the path and
    // the label.
    static Spot EntryOf(const Spot &list, const Place &container, std::string key) {
        Spot spot;
        spot.plainPath = list.plainPath;
        spot.depth = list.depth + 1;
        spot.isReadOnly = list.isReadOnly;
        spot.mark = list.mark;
        spot.choices = list.choices;
        spot.container = container;
        spot.key = std::move(key);
        return spot;
    }
    void MarkEntry(const Spot &spot, bool mayChange) {
        // There is no row if the entry lies beyond the depth limit.
        if (const Field field = fields.Find(spot.path))
            const_cast<AssetRow &>(RowOf(*field)).isEntry = mayChange;
    }

    // --- Values ---

    // Adds a row for a value, which `get` reads and `set` writes.
    template <typename T, typename Get, typename Set>
    GenericDataField<T> &AddValue(const Spot &spot, const Place &place, const Get &get, const Set &set,
                                  std::shared_ptr<IconList> choices = nullptr) {
        // Reads the value once for the row and ties the field to `get` and `set`. The reference
        // that is returned stays valid after `bound` is moved, because the row list then holds the
        // same field.
        BoundField bound = BindField<T>(Former(spot.path), get, set, std::move(choices));
        auto &field = static_cast<GenericDataField<T> &>(*bound.field);
        AddBound(spot, place, std::move(bound));
        return field;
    }
    void AddBound(const Spot &spot, const Place &place, BoundField bound) {
        Add(spot, place, std::move(bound.field)).write = std::move(bound.write);
    }
    Field Former(const std::string &path) const {
        const auto known = former.find(path);
        return known == former.end() ? nullptr : known->second;
    }

    AssetRow &Add(const Spot &spot, const Place &place, Field field) {
        // If the row already shows a note, its field is kept, and only gets the new text.
        if (const auto *const note = As<FieldNote>(field)) {
            // The former field is updated instead of being replaced, so whatever shows it keeps
            // its object across a refresh.
            const Field known = Former(spot.path);
            if (auto *const same = As<FieldNote>(known)) {
                same->Value = note->Value;
                field = known;
            }
        }
        field->SetLabel(spot.label);
        field->Options.ToolTip = spot.tooltip;
        field->Options.Editable = !spot.isReadOnly;
        // The AssetRow is new in each build, even if the field is reused. A reference to one from
        // before a refresh must therefore not be used any longer.
        auto row = std::make_shared<AssetRow>();
        row->path = spot.path;
        row->depth = spot.depth;
        row->place = place;
        row->container = spot.container;
        row->key = spot.key;
        AssetRow &result = *row;
        field->DataTag = std::move(row);
        fields.byPath[spot.path] = field;
        fields.rows.push_back(std::move(field));
        return result;
    }
    AssetRow &Last() { return const_cast<AssetRow &>(RowOf(*fields.rows.back())); }

    static std::shared_ptr<IconList> ChoicesOf(const EnumType &type) {
        return Norvex::ChoicesOf(Norvex::NamesOf(type));
    }

    void AddChoice(const Spot &spot, const Place &place, const EnumField &choice) {
        const EnumType *const known = EnumType::Find(choice.Info());
        if (!known)
            return AddAsText(spot, place);
        std::shared_ptr<IconList> &choices = enums[known];
        if (!choices)
            choices = ChoicesOf(*known);
        AddValue<std::string>(
            spot, place, [place, known, &choice] { return known->NameOf(choice.NumberIn(place.address)); },
            [place, known, &choice](const std::string &name) {
                // A name that the enumeration doesn't know leaves the value unchanged.
                if (const std::optional<int32_t> number = known->NumberOf(name))
                    choice.SetNumber(place.address, *number);
            },
            choices);
    }

    void AddReference(const Spot &spot, const Place &place) {
        const Type &wanted = WantedBy(place);
        const EditedFile *const file = fields.file;
        // Objects that aren't assets have no name to choose by, so the row just shows what is set.
        if (!wanted.DerivesFrom(Type::Of<DataAsset>())) {
            const Value value = place.Get();
            const Object *const object = value.IsNull() ? nullptr : Convert<Ref<Object>>(value).Get();
            AddHeader(spot, place, object ? object->Name() : "None", false);
            return;
        }
        const auto get = [place, file] {
            Names context(file);
            const Value name = place.type->Write(place.address, context);
            return AssetName{name.IsText() ? std::string(name.AsText()) : std::string()};
        };
        AssetFields &owner = fields;
        // An empty name clears the reference. Other names go through AssetFields::Read, which puts
        // the old reference back if there is no such asset.
        auto &field = AddValue<AssetName>(spot, place, get, [place, &owner](const AssetName &name) {
            owner.Read(place, name.identifier.empty() ? Value() : Value(name.identifier));
        });
        const std::string &name = field.Value.identifier;
        // A part is referred to by its key alone within the file, but opening it takes the full
        // name. In the asset "levels/1#boss", the reference "#gate" becomes "levels/1" + "#gate",
        // which is "levels/1#gate".
        const std::string &own = fields.asset->Identifier();
        // A name that ends in ".json" is that of a plain file, which no inspector can open.
        if (!name.ends_with(".json"))
            Last().reference = name.starts_with('#') ? own.substr(0, own.find('#')) + name : name;
        field.Options.Data = AssetChoices([file, &wanted, more = spot.choices] {
            std::vector<std::string> names = NamesOfAll(wanted, file);
            if (more)
                std::ranges::move(more->names(), std::back_inserter(names));
            return names;
        });
    }
    // Lists the matching parts of the edited file first, by their keys, and then the project's
    // assets of the wanted class. Parts without a key are left out, as they can't be named that
    // way.
    static std::vector<std::string> NamesOfAll(const Type &wanted, const EditedFile *file) {
        std::vector<std::string> found;
        for (const EditedFile::Part &part : PartsOf(file)) {
            if (!part.key.empty() && Type::OfObject(*part.asset).DerivesFrom(wanted))
                found.push_back(part.key);
        }
        for (std::string &guid : PexlarAssetDatabase::FindAssets("t:" + std::string(wanted.Name())))
            found.push_back(std::move(guid));
        return found;
    }

    // Edits any value as the text that it has in files.
    void AddAsText(const Spot &spot, const Place &place) {
        const EditedFile *const file = fields.file;
        AssetFields &owner = fields;
        auto &field = AddValue<std::string>(
            spot, place,
            [place, file] {
                Names context(file);
                const Value value = place.type->Write(place.address, context);
                return value.IsDictionary() || value.IsList() ? Trim(ToContentText(value)) : TextOf(value);
            },
            [place, &owner](const std::string &text) {
                // Starts as the plain text, which remains if parsing fails. So 12 is read as a
                // number and [1, 2] as a list, while an unquoted word stays text.
                Value value = text;
                try {
                    value = Json::Parse(text);
                } catch (const Error &) {
                    // A text that isn't valid JSON is taken as it is.
                }
                owner.Read(place, value);
            });
        FitHeight(field);
    }

    // Gives texts without quotes and objects by name. Null becomes an empty text, and the rest is
    // written as JSON.
    static std::string TextOf(const Value &value) {
        if (const auto *const object = value.Unbox<Ref<Object>>())
            return *object ? (*object)->Name() : "";
        return value.IsText() ? std::string(value.AsText()) : value.IsNull() ? "" : Json::Stringify(value);
    }

    // Describes the record by its first values that are neither empty nor zero.
    std::string SummaryOf(const Place &record) {
        std::vector<std::string> parts;
        size_t length = 0;
        record.Object().Class().ForEachField([&](const Foundation::Field &field) {
            // Stops at three values, or once their texts exceed 60 characters in total. A single
            // long value isn't cut, so the summary can be longer than that.
            if (field.isState || parts.size() >= 3 || length > 60)
                return;
            const Place place = record.Object().At(field);
            std::string text;
            // A nested record contributes only while there is nothing else yet, and its whole
            // summary counts as one value.
            if (dynamic_cast<const RecordField *>(place.type)) {
                text = parts.empty() ? SummaryOf(place) : "";
            } else if (!place.type->Count(place.address) && !dynamic_cast<const OwnerField *>(place.type) &&
                       place.type->Info() != typeid(bool) && place.type->Info() != typeid(ObjectTree)) {
                const Value value = place.type->Write(place.address, names);
                const bool isZero = value.IsNumber() && Convert<double>(value) == 0;
                text = isZero || value.IsDictionary() || value.IsList() ? "" : TextOf(value);
                // Keeps what follows the last slash: "items/gold" becomes "gold". Without a slash,
                // rfind returns npos, and adding 1 wraps to 0, so the whole name stays. A record
                // with the amount 5, this item and a delay of 0 is summed up as "5, gold".
                if (dynamic_cast<const ReferenceField *>(place.type))
                    text = text.substr(text.rfind('/') + 1);
            }
            if (text.empty())
                return;
            length += text.size();
            parts.push_back(std::move(text));
        });
        return Join(", ", parts);
    }

    AssetFields &fields;
    Names names;
    // Whether the next list is unfolded from the beginning, since it is the asset's only field.
    bool opensLists = false;
    std::map<std::string, bool> &open;
    std::unordered_map<std::string, Field> former;
    // Choices that were already made in this build, so that rows of the same class or enumeration
    // share one list.
    std::map<const Type *, std::shared_ptr<IconList>> classes;
    std::map<const EnumType *, std::shared_ptr<IconList>> enums;
};

// --- The asset ---

// Finds the lists in a file's tree that are gathered from several files.
static void FindGathered(const Value &tree, const std::string &path, std::set<std::string> &found) {
    // A list counts as gathered if one of its items has the key "gather". Items are searched under
    // the path of their list, without an index, to match the plain paths of the rows. A marked
    // list "offers" within "shop" is noted as "shop.offers".
    if (tree.IsList()) {
        for (const Value &item : tree.AsList()) {
            if (item.IsDictionary() && item.AsDictionary().Find("gather"))
                found.insert(path);
            FindGathered(item, path, found);
        }
    } else if (tree.IsDictionary()) {
        for (const auto &[key, value] : tree.AsDictionary())
            FindGathered(value, path.empty() ? std::string(key) : path + "." + std::string(key), found);
    }
}

void AssetFields::Show(DataAsset &newAsset, const EditedFile *newFile, Tooltip findTooltip) {
    asset = &newAsset;
    file = newFile;
    tooltip = std::move(findTooltip);
    gathered.clear();
    const std::string &identifier = newAsset.Identifier();
    // The part before "#" names the file, and the rest, including the "#", is the key in the
    // file's tree. "shop/main#offers" leads to "shop/main.json" and the key "#offers".
    const size_t mark = identifier.find('#');
    const auto text =
        file ? AssetStore::Current().Loader().LoadText(identifier.substr(0, mark) + ".json") : std::nullopt;
    // Most of the work is saved for files that don't contain the word, since these needn't be
    // parsed. The mark is looked up in the file's text, as the asset itself doesn't tell where its
    // entries came from.
    if (text && Contains(*text, "\"gather\"")) {
        const Dictionary tree = Json::Parse(*text).AsDictionary();
        const Value *const part = mark == std::string::npos ? nullptr : tree.Find(identifier.substr(mark));
        FindGathered(part ? *part : Value(tree), "", gathered);
    }
    Refresh();
}

void AssetFields::Refresh() {
    // Nothing has been shown yet, so there is nothing to build.
    if (!asset)
        return;
    Builder(*this).Build();
    if (!filter.empty())
        Filter();
}

// What was found once stays, as an edited value may no longer contain the text.
void AssetFields::Filter() {
    // Reduces the rows to those that match and those needed to reach them. It works on the
    // complete list from the Builder, in which everything was unfolded except what the user has
    // folded. The rows that are left out remain in `byPath`, so Find still returns them.
    std::vector<bool> isFound;
    // "Moves left" is also found by its name in the file, movesLeft.
    for (const Field &row : rows)
        isFound.push_back(found.contains(RowOf(*row).path) || ContainsIgnoringCase(row->Label(), filter) ||
                          ContainsIgnoringCase(Replace(row->Label(), " ", ""), filter) ||
                          ContainsIgnoringCase(row->ToString(), filter));
    // If nothing within a found row matches by itself, the row was wanted for all that is in it.
    for (size_t i = 0; i < rows.size(); ++i) {
        // `end` is moved past all rows that are nested in row i, which are the following ones with
        // a greater depth. For a row that wasn't found the range stays empty, and nothing is
        // filled.
        size_t end = i + 1;
        while (isFound[i] && end < rows.size() && RowOf(*rows[end]).depth > RowOf(*rows[i]).depth)
            ++end;
        const auto first = isFound.begin() + ptrdiff_t(i) + 1, last = isFound.begin() + ptrdiff_t(end);
        if (std::find(first, last, true) == last)
            std::fill(first, last, true);
    }
    // The rows in which a found row is nested stand above it, so they are collected from the end.
    int32_t wantedDepth = -1;
    std::vector<Field> shown;
    for (size_t i = rows.size(); i-- > 0;) {
        // A row that wasn't found is kept only if it has the depth just above the last row kept.
        // With A at depth 0, B at 1, C at 2 and D at 1, and C found, D is skipped, C sets the
        // wanted depth to 1, B then sets it to 0, and A is kept too.
        const AssetRow &row = RowOf(*rows[i]);
        if (isFound[i])
            found.insert(row.path);
        else if (row.depth != wantedDepth)
            continue;
        wantedDepth = row.depth - 1;
        shown.push_back(rows[i]);
    }
    // The rows were collected from the end, so they are put back in reverse.
    rows.assign(shown.rbegin(), shown.rend());
}

// Works only for fields that the Builder has added, since these carry an AssetRow as their tag.
// For another field the cast gives null, which must not be dereferenced.
const AssetRow &AssetFields::RowOf(const Norvex::AbstractGenericDataField &field) {
    return **std::any_cast<std::shared_ptr<AssetRow>>(&field.DataTag);
}

AssetFields::Field AssetFields::Find(std::string_view path) const {
    const auto found = byPath.find(std::string(path));
    return found == byPath.end() ? nullptr : found->second;
}

void AssetFields::SetOpen(const AssetRow &row, bool isOpen) {
    // While a filter is set, folding is noted in `folded` and lasts until the filter changes. The
    // stored state of the class is left as it was before the search.
    if (filter.empty())
        openParts.Get()[Type::OfObject(*asset).FullName()][row.path] = isOpen;
    else if (isOpen)
        folded.erase(row.path);
    else
        folded.insert(row.path);
    // This replaces all rows, so the caller's reference to the row must not be used afterwards.
    Refresh();
}

void AssetFields::SetFilter(std::string text) {
    filter = std::move(text);
    // Both sets belong to the previous text: what it had found, and what was folded among its
    // results.
    found.clear();
    folded.clear();
    Refresh();
}

// Sets the value at a place, or leaves it as it was. A value is refused if the type can't read it,
// or if a name in it leads nowhere; the reason is then left in `problem`.
void AssetFields::Read(const Place &place, const Value &value) {
    Names names(file);
    // Kept in the form that files use, so that it can be read back in if the new value fails
    // halfway.
    const Value before = place.type->Write(place.address, names);
    if (place.type->Read(place.address, value, names) && names.problem.empty())
        return;
    problem = names.problem.empty() ? "This can't be written here" : names.problem;
    place.type->Read(place.address, before, names);
}

// Returns the path of the value that was written. The result is empty if no row had a change, or
// if there is a problem, so the caller has to look at `problem` to tell these apart.
std::string AssetFields::Write() {
    // Writes only one value in each call, as a write may move the other values in memory.
    const auto changed = std::ranges::find_if(rows, [](const Field &field) {
        const AssetRow &row = RowOf(*field);
        return row.write && row.write();
    });
    if (changed == rows.end())
        return {};
    // Copied before the refresh, which clears the rows that `changed` points into. The refresh is
    // needed after a refused value as well, so that the row shows the old one again.
    const std::string path = RowOf(**changed).path;
    Refresh();
    return problem.empty() ? path : "";
}

// --- Entries ---

template <typename F>
void AssetFields::ChangeEntries(const Place &container, const F &change) {
    // Writes the whole container out as pairs of key and value, lets `change` edit these, and
    // reads the result back in. This way one function serves lists and maps of any type. For lists
    // the keys are empty. Entries may move in memory, so callers must refresh before they use any
    // place within the container.
    Names names(file);
    std::vector<std::pair<std::string, Value>> entries;
    const Value tree = container.type->Write(container.address, names);
    const bool isList = tree.IsList();
    if (isList) {
        for (const Value &item : tree.AsList())
            entries.emplace_back("", item);
    } else {
        for (const auto &[key, value] : tree.AsDictionary())
            entries.emplace_back(key, value);
    }
    change(entries);
    List list;
    Dictionary map;
    for (auto &[key, value] : entries)
        isList ? list.Add(std::move(value)) : map.Set(key, std::move(value));
    // Uses the same names as the writing above, so that references to parts of the file and to
    // unnamed objects are found again.
    container.type->Read(container.address, isList ? Value(list) : Value(map), names);
}

std::string AssetFields::Add(const AssetRow &row) {
    // Copied, because the refresh at the end discards the row.
    const Place place = row.place;
    const std::string path = row.path;
    // Unfolds the list or map, as the new entry would otherwise be hidden in it.
    openParts.Get()[Type::OfObject(*asset).FullName()][path] = true;
    std::string added;
    if (const auto *const list = dynamic_cast<const ListField *>(place.type)) {
        const size_t count = *list->Count(place.address);
        list->Resize(place.address, count + 1);
        // Indices begin at 0, so the old count is the index of the new entry: with three entries,
        // it becomes "[3]". The element is fetched after the resize, which may move the list's
        // memory.
        added = path + "[" + ToText(count) + "]";
        const Place element = list->ElementAt(place.address, count);
        // If the declared class can be created, the new entry gets an object of it.
        if (const auto *const owner = dynamic_cast<const OwnerField *>(element.type);
            owner && owner->Declared().CanCreate())
            owner->Make(element.address, &owner->Declared());
    } else if (const auto *const map = dynamic_cast<const MapField *>(place.type)) {
        std::string key;
        // Tries keys until one is free. A map of texts that contains "new 1" gets "new 2", one
        // with number keys starts at 1, and an enumeration offers its names in order. The empty
        // key just lets the loop begin.
        for (int i = 1; key.empty() || map->ElementUnder(place.address, key); ++i) {
            const EnumType *const names = EnumType::Find(map->KeyType().Info());
            // All names of the enumeration are taken. Nothing is added, and the path of the map
            // itself is returned.
            if (names && size_t(i) > names->Items().size())
                return problem = "Every possible key has an entry already", path;
            const bool isText = map->KeyType().Info() == typeid(std::string);
            key = names ? names->Items()[size_t(i) - 1].name : isText ? "new " + ToText(i) : ToText(i);
        }
        map->Find(place.address, key, true);
        added = path + "{" + key + "}";
    }
    return RefreshWith(added);
}

std::string AssetFields::RefreshWith(const std::string &path) {
    // Comes before the refresh, since Filter keeps the rows whose paths are in `found`. Without
    // this, a new entry that doesn't contain the filter's text would vanish at once.
    found.insert(path);
    Refresh();
    return path;
}

static std::string PathOfEntry(const AssetRow &entry, size_t index) {
    // Replaces the last index: "a[1].b[2]" with index 3 becomes "a[1].b[3]". The path must be that
    // of a list's entry, as a map's ends in a key.
    return entry.path.substr(0, entry.path.rfind('[')) + "[" + ToText(index) + "]";
}

std::string AssetFields::Duplicate(const AssetRow &entry) {
    // Entries of a map aren't duplicated, as a copy would need a key of its own.
    if (!dynamic_cast<const ListField *>(entry.container.type))
        return entry.path;
    const size_t index = Parse<size_t>(entry.key);
    const std::string path = PathOfEntry(entry, index + 1);
    ChangeEntries(entry.container,
                  [&](auto &entries) { entries.insert(entries.begin() + ptrdiff_t(index) + 1, entries[index]); });
    return RefreshWith(path);
}

std::string AssetFields::Remove(const AssetRow &entry) {
    std::string next;
    if (dynamic_cast<const ListField *>(entry.container.type)) {
        const size_t index = Parse<size_t>(entry.key);
        // The path to go to after the removal: the entry before, or "[0]" if the first one was
        // removed, which is then the one that has moved up. If the list is empty now, Find returns
        // null for it. For a map, the path stays empty.
        next = PathOfEntry(entry, index == 0 ? 0 : index - 1);
        ChangeEntries(entry.container, [&](auto &entries) { entries.erase(entries.begin() + ptrdiff_t(index)); });
    } else {
        // In a map, entries are found by key rather than by position, since the rows are sorted
        // differently from the map.
        const std::string key = entry.key;
        ChangeEntries(entry.container,
                      [&](auto &entries) { std::erase_if(entries, [&](auto &each) { return each.first == key; }); });
    }
    Refresh();
    return next;
}

std::string AssetFields::Move(const AssetRow &entry, int step) {
    const size_t index = Parse<size_t>(entry.key);
    // Unsigned arithmetic wraps around, so one comparison covers both ends. A step of -1 from
    // index 2 gives 1, but from index 0 it gives the greatest possible number, which is beyond the
    // count, and the entry stays where it is.
    const size_t target = index + size_t(step);
    if (target >= *entry.container.type->Count(entry.container.address))
        return entry.path;
    const std::string path = PathOfEntry(entry, target);
    ChangeEntries(entry.container, [&](auto &entries) { std::swap(entries[index], entries[target]); });
    return RefreshWith(path);
}

}
