#include "Hostside/Scene/Template.h"

#include "Foundation/Describe.h"
#include "Foundation/ObjectNames.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Suggestions.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Stage.h"

#include <algorithm>
#include <array>
#include <map>
#include <memory_resource>
#include <set>
#include <span>
#include <unordered_map>

namespace Hostside {

void Template::Describe(TypeDescription<Template> type) { type.Base<DataAsset>().Fields<&Template::object>(); }
DESCRIBED_TYPE(Template, "Hostside.Template")

// The template that each root object belongs to. Some of these objects may no longer exist.
static constinit ProcessWide<std::unordered_map<const SceneObject *, Ref<Template>>> templatesByRoot;

// Files refer to a template's root object, and to the components on it, by the template's name.
static const ObjectNames objectsOfTemplates([](const Object &object) {
    const auto *component = dynamic_cast<const Component *>(&object);
    const auto *root = component ? component->Host() : dynamic_cast<const SceneObject *>(&object);
    const auto found = templatesByRoot.Get().find(root);
    const bool isThere = found != templatesByRoot.Get().end() && found->second && found->second->Root() == root;
    return isThere ? found->second->Identifier() : std::string();
});

void Template::OnLoaded() {
    templatesByRoot.Get()[Root()] = this;
    if (Root() && !(object.Source().IsDictionary() && object.Source().AsDictionary().Find("name")))
        Root()->SetName(Name());
}

void SceneTemplate::Describe(TypeDescription<SceneTemplate> type) {
    type.Base<DataAsset>().Fields<&SceneTemplate::objects>();
}
DESCRIBED_TYPE(SceneTemplate, "Hostside.Scene")

namespace {

// What each parameter of a template sets. "Caption:Label.text" is the text of the Label on the object "Caption".
class TemplateParameters final : public Component {
public:
    static void Describe(TypeDescription<TemplateParameters> type) { type.Base<Component>(); }

    using Meanings = std::map<std::string, std::vector<std::string>>;
    // Copies of the component share the meanings, since there are thousands of copies.
    std::shared_ptr<const Meanings> meanings;
};

// Marks the root of a tree in which a template or class is missing. Copies of the tree are marked, too.
class IncompleteTree final : public Component {
public:
    static void Describe(TypeDescription<IncompleteTree> type) { type.Base<Component>(); }
};

}
DESCRIBED_TYPE(TemplateParameters, "Hostside.TemplateParameters")
DESCRIBED_TYPE(IncompleteTree, "Hostside.IncompleteTree")

// --- Trees that are in no scene ---

ObjectTree::ObjectTree(ObjectTree &&other) noexcept
    : root(std::exchange(other.root, nullptr)), source(std::move(other.source)) {}

ObjectTree &ObjectTree::operator=(ObjectTree &&other) noexcept {
    std::swap(root, other.root);
    source.Swap(other.source);
    return *this;
}

// Deletes the tree without callbacks, since its components have never had one.
ObjectTree::~ObjectTree() { std::unique_ptr<SceneObject>(root).reset(); }

SceneObject *ObjectTree::NewObject(std::string_view name, const Type &transformType, Transform *parent) {
    auto object = new SceneObject(name, std::unique_ptr<Transform>(transformType.New<Transform>()));
    object->transform->Enter(parent, nullptr);
    return object;
}

Component *ObjectTree::NewComponent(SceneObject &object, const Type &type) {
    Component *component = object.components.emplace_back(type.New<Component>()).get();
    component->host = &object;
    component->OnAttached();
    return component;
}

ObjectTree ObjectTree::CopyOf(const SceneObject &original) {
    ObjectTree tree;
    CopyContext context;
    std::vector<std::pair<Instance, Instance>> components;
    const auto add = [&](const Component &from, Component &to, const Type &type) {
        context.Add(from, to);
        components.emplace_back(Instance(dynamic_cast<void *>(const_cast<Component *>(&from)), type),
                                Instance(dynamic_cast<void *>(&to), type));
    };
    const Type &parametersType = Type::Of<TemplateParameters>();
    // All objects are made before the first field is copied, so that every reference finds its copy.
    const auto copyShape = [&](const auto &self, const SceneObject &from, Transform *parent) -> void {
        const Type &transformType = Type::OfObject(*from.transform);
        SceneObject *to = NewObject(from.Name(), transformType, parent);
        if (!parent)
            tree.root = to;
        to->isActiveSelf = from.isActiveSelf;
        to->layer = from.layer;
        to->tag = from.tag;
        context.Add(from, *to);
        add(*from.transform, *to->transform, transformType);
        to->transform->children.reserve(from.transform->children.size());
        std::vector<std::unique_ptr<Component>> &copies = to->components;
        copies.reserve(from.components.size());
        for (size_t i = 1; i < from.components.size(); ++i) {
            const Type &type = Type::OfObject(*from.components[i]);
            // An earlier component may have added one of this class already.
            auto place = std::find_if(copies.begin() + ptrdiff_t(i), copies.end(),
                                      [&](const auto &copy) { return &Type::OfObject(*copy) == &type; });
            if (place == copies.end()) {
                const Component *added = NewComponent(*to, type);
                place = std::ranges::find(copies, added, &std::unique_ptr<Component>::get);
            }
            std::rotate(copies.begin() + ptrdiff_t(i), place, place + 1);
            add(*from.components[i], *copies[i], type);
            if (&type == &parametersType)
                static_cast<TemplateParameters &>(*copies[i]).meanings =
                    static_cast<const TemplateParameters &>(*from.components[i]).meanings;
        }
        for (const Transform *child : from.transform->children)
            self(self, *child->Host(), to->transform);
    };
    copyShape(copyShape, original, nullptr);
    for (const auto &[from, to] : components)
        CopyFields(to, from, context);
    return tree;
}

SceneObject *ObjectTree::EnterScene(Transform *parent) && {
    SceneObject *object = std::exchange(root, nullptr);
    Stage &stage = Stage::Current();
    object->transform->Enter(parent, parent ? nullptr : stage.ActiveScene());
    stage.UpdateActivity(*object);
    return object;
}

void ObjectTree::EnterAsRoots(Scene &scene) && {
    const std::vector<Transform *> roots = std::exchange(root->transform->children, {});
    for (Transform *transform : roots)
        transform->Enter(nullptr, &scene);
    for (const Transform *transform : roots)
        Stage::Current().UpdateActivity(*transform->Host());
}

ObjectTree ObjectTree::CopyFor(const SceneObject &original, const Transform *parent, bool worldPlacementStays) {
    ObjectTree copy = CopyOf(original);
    copy.root->SetName(original.Name() + "(Clone)");
    // Rectangles calculate their position from their parent, so it must be set before PlaceBelow.
    copy.root->transform->parent = const_cast<Transform *>(parent);
    if (const Transform &placement = *original.transform; !parent || worldPlacementStays)
        copy.root->transform->PlaceBelow(parent, placement.LocalToWorld(), placement.Rotation());
    return copy;
}

SceneObject *Instantiate(const SceneObject *original, Transform *parent, bool worldPlacementStays) {
    return ObjectTree::CopyFor(Require(original, "original"), parent, worldPlacementStays).EnterScene(parent);
}

Component *InstantiateHost(const Component *original, Transform *parent, bool worldPlacementStays) {
    const SceneObject &host = *Require(original, "original").Host();
    const auto place = std::ranges::find(host.Components(), original, &std::unique_ptr<Component>::get);
    ObjectTree copy = ObjectTree::CopyFor(host, parent, worldPlacementStays);
    // Looks up the component before the copy enters the scene, since callbacks may then change the components or end
    // the object.
    Component *component = copy.Root()->Components()[size_t(place - host.Components().begin())].get();
    std::move(copy).EnterScene(parent);
    return component;
}

// --- Files ---

namespace {

const std::vector<std::string> *MeaningsOf(const SceneObject &object, const std::string &parameter) {
    const TemplateParameters *parameters = object.GetComponent<TemplateParameters>();
    if (!parameters || !parameters->meanings)
        return nullptr;
    const auto meaning = parameters->meanings->find(parameter);
    return meaning != parameters->meanings->end() ? &meaning->second : nullptr;
}

// Whether the key is one of the entries below, maybe misspelt. A misspelt one leaves objects or components missing.
bool MeansParts(std::string_view key) {
    constexpr std::string_view entries[] = {"template", "name", "parameters", "components", "children"};
    return std::ranges::any_of(entries, [&](std::string_view entry) {
        const size_t most = entry.size() / 4;
        return EditDistance(key, entry, most) <= most;
    });
}

Dictionary WithEntry(std::string_view key, const Value &value) {
    const Dictionary entries;
    entries.Add(std::string(key), value);
    return entries;
}

// Finds a path that leaves out levels: each name may lie at any depth below the one before it. Returns the nearest such
// object.
Transform *FindAtAnyDepth(const Transform &top, std::string_view path) {
    const size_t slash = path.find('/');
    // No memory from the heap, since most trees are small, and this is called for nearly every reference.
    std::array<std::byte, 2048> room;
    std::pmr::monotonic_buffer_resource memory(room.data(), room.size());
    std::pmr::vector<const Transform *> open({&top}, &memory);
    for (size_t i = 0; i < open.size(); ++i) {
        for (Transform *next : open[i]->Children()) {
            if (next->Name() == path.substr(0, slash)) {
                if (Transform *found = slash == path.npos ? next : FindAtAnyDepth(*next, path.substr(slash + 1)))
                    return found;
            }
            open.push_back(next);
        }
    }
    return nullptr;
}

Transform *FindBelow(const Transform &top, std::string_view path) {
    Transform *exact = top.Find(path);
    return exact ? exact : FindAtAnyDepth(top, path);
}

}

// Calls the action with these steps added to the path. The steps lie on the stack, as this is called for nearly every
// field.
template <typename F>
static auto After(std::span<const Value> steps, ReadContext &context, F &&action) {
    if (steps.empty())
        return action();
    const ReadContext::Step step(context, steps.front());
    return After(steps.subspan(1), context, std::forward<F>(action));
}

// Reads a tree in two passes: first all objects and components, then their fields, which may refer to any of them.
class ObjectTree::Reader final : public ReadContext {
public:
    Reader(ReadContext &file, ObjectTree &tree) : file(file), tree(tree), outer(std::exchange(innermost, this)) {}
    ~Reader() override { innermost = outer; }

    bool Read(const Value &value);

    Object *FindReference(const Value &reference, const Type &wanted) override;
    void Report(const std::string &problem) override;
    void ReadField(Instance object, const Field *field, const Value &value) override;

private:
    // The entries that every object may have, apart from the values for its template's parameters and the fields of its
    // transform.
    static constexpr std::array ownEntries{"template", "name",       "layer",      "tag",
                                           "active",   "parameters", "components", "children"};

    // Fields that are still to be read into a component, and where they stand in the file.
    struct Fields {
        Component *component;
        Dictionary values;
        std::vector<Value> path;
    };

    void ReadObject(const Dictionary &entries, SceneObject &object);
    void ReadComponents(const Dictionary &entries, SceneObject &object);
    void ReadChildren(const List &entries, SceneObject &object);
    void ReadParameters(const Dictionary &entries, SceneObject &object);
    bool IsMeaning(std::string_view meaning, const SceneObject &object);
    void GiveParameter(std::string_view meaning, const Value &value, SceneObject &object);
    void ReadLater(Component &component, const Dictionary &values);
    SceneObject *NewFromTemplate(const Value &identifier, Transform *parent);
    SceneObject *FindOrAddChild(const Dictionary &entries, SceneObject &object);
    Component *FindOrAddComponent(std::string_view name, SceneObject &object);
    template <typename T>
    bool Get(const Dictionary &entries, std::string_view key, T &value);

    Object *FindInTree(std::string_view path, const Type &wanted) const;
    // Remembers that the object is incomplete, since a template or class is missing.
    SceneObject *WithoutPart(SceneObject *object);
    // Whether no template or class was missing in the object and its ancestors.
    bool IsWhole(const SceneObject &object) const;
    void ReportMissing(std::string_view path);

    // The reader that was started last: while it reads its tree, the trees of the outer readers wait for it.
    static inline Reader *innermost = nullptr;

    ReadContext &file;
    ObjectTree &tree;
    Reader *outer;
    std::vector<Fields> fields;
    const SceneObject *referrer = nullptr;
    // Whether all templates and classes were found. If not, further problems may only follow from that, so they aren't
    // reported.
    bool isWhole = true;
    std::set<const SceneObject *> incomplete;
};

bool ObjectTree::Reader::Read(const Value &value) {
    const bool isList = value.IsList();
    if (!isList && !value.IsDictionary()) {
        Report("Expected an object");
        return false;
    }
    // The root is set before anything else is read, since assets that the fields lead to may refer back to it.
    const Value *model = isList ? nullptr : value.AsDictionary().Find("template");
    tree.root = model ? NewFromTemplate(*model, nullptr) : NewObject("", Type::Of<Transform>(), nullptr);
    if (isList)
        ReadChildren(value.AsList(), *tree.root);
    else
        ReadObject(value.AsDictionary(), *tree.root);

    for (const Fields &next : fields) {
        referrer = next.component->Host();
        After(next.path, *this, [&] { ReadFields(Instance::Of(*next.component), next.values, *this); });
        next.component->OnFieldsChanged();
    }
    Stage::Current().UpdateActivity(*tree.root);
    if (!isWhole)
        FindOrAddComponent("IncompleteTree", *tree.root);
    return true;
}

template <typename T>
bool ObjectTree::Reader::Get(const Dictionary &entries, std::string_view key, T &value) {
    const Value *entry = entries.Find(key);
    if (!entry)
        return false;
    const Step step(*this, key);
    const FieldType &type = FieldType::Of<T>();
    // For dictionaries and lists, this calls the base's Read, as their own would make a copy, which isn't needed here.
    constexpr bool isTree = std::is_same_v<T, Dictionary> || std::is_same_v<T, List>;
    return isTree ? type.FieldType::Read(&value, *entry, *this) : type.Read(&value, *entry, *this);
}

void ObjectTree::Reader::ReadObject(const Dictionary &entries, SceneObject &object) {
    std::string layer;
    if (std::string name; Get(entries, "name", name))
        object.SetName(name.substr(name.rfind('/') + 1));
    if (Get(entries, "layer", layer))
        object.layer = Layers::Named(layer);
    Get(entries, "tag", object.tag);
    Get(entries, "active", object.isActiveSelf);

    const Dictionary placement;
    for (const auto &[key, value] : entries) {
        if (const std::vector<std::string> *meanings = MeaningsOf(object, std::string(key))) {
            const Step step(*this, key);
            for (const std::string &meaning : *meanings)
                GiveParameter(meaning, value, object);
        } else if (std::ranges::find(ownEntries, key) == ownEntries.end()) {
            placement.Add(key, value);
            if (!Type::OfObject(*object.transform).FindField(key) && MeansParts(key))
                WithoutPart(&object);
        }
    }

    if (Dictionary components; Get(entries, "components", components)) {
        const Step step(*this, "components");
        ReadComponents(components, object);
    }
    if (List children; Get(entries, "children", children)) {
        const Step step(*this, "children");
        ReadChildren(children, object);
    }
    if (Dictionary parameters; Get(entries, "parameters", parameters)) {
        const Step step(*this, "parameters");
        ReadParameters(parameters, object);
    }
    ReadLater(*object.transform, placement);
}

void ObjectTree::Reader::ReadParameters(const Dictionary &entries, SceneObject &object) {
    auto &parameters = static_cast<TemplateParameters &>(*FindOrAddComponent("TemplateParameters", object));
    const auto all = std::make_shared<TemplateParameters::Meanings>();
    if (parameters.meanings)
        *all = *parameters.meanings;
    parameters.meanings = all;
    for (const auto &[name, meaning] : entries) {
        std::vector<std::string> &meanings = (*all)[std::string(name)];
        if (meaning.IsText())
            meanings = {std::string(meaning.AsText())};
        else
            Get(entries, name, meanings);
        const Step step(*this, name);
        std::erase_if(meanings, [&](const std::string &each) { return !IsMeaning(each, object); });
    }
}

// Whether a template's parameter can set `meaning`, such as "Label.text". If not, reports it once at the parameter's
// declaration, not at each use.
bool ObjectTree::Reader::IsMeaning(std::string_view meaning, const SceneObject &object) {
    const size_t colon = meaning.find(':');
    const Transform *target = object.transform;
    if (colon != meaning.npos)
        target = FindBelow(*target, meaning.substr(0, colon));
    if (!target) {
        ReportMissing(meaning.substr(0, colon));
        return false;
    }
    const std::string_view entry = meaning.substr(colon + 1), field = entry.substr(entry.find('.') + 1);
    const bool isOwn = field == entry;
    const Type *const type = isOwn
                                 ? &Type::OfObject(*target)
                                 : FindClass(entry.substr(0, entry.find_first_of(" .")), Type::Of<Component>(), *this);
    if (!type || field.empty() || type->FindField(field))
        return type;
    if (isOwn && (std::ranges::count(ownEntries, field) > 0 || MeaningsOf(*target->Host(), std::string(field))))
        return true;
    const Step step(*this, field);
    referrer = target->Host();
    ReadField({nullptr, *type}, nullptr, {});
    return false;
}

// Sets what `meaning` names in the object, such as "Label.text", or in one below it, such as "Title:Label.text". A null
// value switches off the Label, or the whole object "Title".
void ObjectTree::Reader::GiveParameter(std::string_view meaning, const Value &value, SceneObject &object) {
    const size_t colon = meaning.find(':');
    const std::string_view entry = meaning.substr(colon + 1);
    SceneObject *target = &object;
    if (colon != meaning.npos) {
        const Transform *found = FindBelow(*object.transform, meaning.substr(0, colon));
        if (!found)
            return ReportMissing(meaning.substr(0, colon));
        target = found->Host();
        target->isActiveSelf = !value.IsNull();
    }
    const size_t dot = entry.find('.');
    if (value.IsNull()) {
        if (colon == meaning.npos && dot != entry.npos)
            ReadComponents(WithEntry(entry.substr(0, dot), WithEntry("enabled", false)), *target);
        return;
    }
    if (entry.empty())
        return;
    if (dot == entry.npos)
        ReadObject(WithEntry(entry, value), *target);
    else
        ReadComponents(WithEntry(entry.substr(0, dot), WithEntry(entry.substr(dot + 1), value)), *target);
}

void ObjectTree::Reader::ReadComponents(const Dictionary &entries, SceneObject &object) {
    for (const auto &[name, value] : entries) {
        const Step step(*this, name);
        Component *component = FindOrAddComponent(name, object);
        if (component && value.IsDictionary())
            ReadLater(*component, value.AsDictionary());
        else if (component)
            Report("Expected the fields of the component in braces");
    }
}

void ObjectTree::Reader::ReadChildren(const List &entries, SceneObject &object) {
    for (size_t i = 0; i < entries.Count(); ++i) {
        const Step step(*this, int(i));
        if (entries[i].IsDictionary())
            ReadObject(entries[i].AsDictionary(), *FindOrAddChild(entries[i].AsDictionary(), object));
        else
            Report("Expected an object");
    }
}

void ObjectTree::Reader::ReadLater(Component &component, const Dictionary &values) {
    if (!values.IsEmpty())
        fields.push_back({&component, values, Path()});
}

SceneObject *ObjectTree::Reader::NewFromTemplate(const Value &identifier, Transform *parent) {
    const Step step(*this, "template");
    Object *found = After(Path(), file, [&] { return file.FindReference(identifier, Type::Of<SceneObject>()); });
    const auto model = dynamic_cast<SceneObject *>(found);
    if (found && !model)
        Report("\"" + found->Name() + "\" is no template");
    const Reader *holder = innermost;
    while (holder && holder->tree.root != model)
        holder = holder->outer;
    if (model && holder)
        Report("A template cannot contain itself");
    if (!model || holder)
        return WithoutPart(NewObject("", Type::Of<Transform>(), parent));
    ObjectTree copy = CopyOf(*model);
    SceneObject *object = std::exchange(copy.root, nullptr);
    object->transform->Enter(parent, nullptr);
    return object->GetComponent<IncompleteTree>() ? WithoutPart(object) : object;
}

SceneObject *ObjectTree::Reader::FindOrAddChild(const Dictionary &entries, SceneObject &object) {
    if (const Value *model = entries.Find("template"))
        return NewFromTemplate(*model, object.transform);
    // If a child has the entry's name or path already, as after copying a template, the entry changes this child.
    // Otherwise it adds one.
    const Value *name = entries.Find("name");
    const std::string_view path = name && name->IsText() ? std::string_view(name->AsText()) : "";
    const bool isDeep = path.find('/') != path.npos;
    Transform *existing = nullptr;
    if (!path.empty())
        existing = isDeep ? FindBelow(*object.transform, path) : object.transform->Find(path);
    if (existing)
        return existing->Host();
    SceneObject *const added = NewObject("", Type::Of<Transform>(), object.transform);
    if (isDeep) {
        ReportMissing(path);
        incomplete.insert(added);
    }
    return added;
}

// The name is that of a class, maybe with a number: "AudioSource 2" is the second one of the object.
Component *ObjectTree::Reader::FindOrAddComponent(std::string_view name, SceneObject &object) {
    const size_t space = name.find(' ');
    const Type *type = FindClass(name.substr(0, space), Type::Of<Component>(), *this);
    if (!type) {
        WithoutPart(&object);
        return nullptr;
    }
    int number = space == std::string_view::npos ? 1 : TryParse<int>(name.substr(space + 1)).value_or(0);
    for (const std::unique_ptr<Component> &component : object.components) {
        if (&Type::OfObject(*component) == type && --number == 0)
            return component.get();
    }
    if (type->DerivesFrom(Type::Of<Transform>())) {
        object.ReplaceTransform(std::unique_ptr<Transform>(type->New<Transform>()));
        return object.transform;
    }
    if (number != 1)
        Report("The components of one class are numbered from 1 on");
    return NewComponent(object, *type);
}

SceneObject *ObjectTree::Reader::WithoutPart(SceneObject *object) {
    isWhole = false;
    incomplete.insert(object);
    return object;
}

bool ObjectTree::Reader::IsWhole(const SceneObject &object) const {
    const Transform *place = object.transform;
    while (place && !incomplete.contains(place->Host()))
        place = place->Parent();
    return !place;
}

void ObjectTree::Reader::ReportMissing(std::string_view path) {
    if (isWhole)
        Report("The template has no \"" + std::string(path) + "\"");
}

// --- References ---

// Returns the object itself or its first component of the class; null if it has none.
Object *ObjectTree::Pick(SceneObject &object, const Type &wanted) {
    if (Type::Of<SceneObject>().DerivesFrom(wanted))
        return &object;
    const auto fits = [&wanted](const std::unique_ptr<Component> &component) {
        return Type::OfObject(*component).DerivesFrom(wanted);
    };
    const auto found = std::ranges::find_if(object.components, fits);
    return found == object.components.end() ? nullptr : found->get();
}

Object *ObjectTree::Reader::FindInTree(std::string_view path, const Type &wanted) const {
    if (path == ".")
        return Pick(*const_cast<SceneObject *>(referrer), wanted);
    if (path == "/")
        return Pick(*referrer->GetTransform()->Root()->Host(), wanted);
    const Transform *place = referrer->GetTransform();
    for (const bool isExact : {true, false}) {
        // If the whole tree has no such object, its parts needn't be searched. This is usual, as most references name
        // something in another file.
        if (!isExact && !FindAtAnyDepth(*place->Root(), path))
            break;
        for (const Transform *level = place; level; level = level->Parent()) {
            const Transform *found = isExact ? level->Find(path) : FindAtAnyDepth(*level, path);
            if (Object *object = found ? Pick(*found->Host(), wanted) : nullptr)
                return object;
        }
    }
    return nullptr;
}

Object *ObjectTree::Reader::FindReference(const Value &reference, const Type &wanted) {
    Object *found = reference.IsText() ? FindInTree(reference.AsText(), wanted) : nullptr;
    const std::string_view name = reference.IsText() ? reference.AsText() : "#";
    if (found || (!isWhole && !name.starts_with('#') && !ContentLoader::Current().HasAsset(name)))
        return found;
    return After(Path(), file, [&] { return file.FindReference(reference, wanted); });
}

void ObjectTree::Reader::ReadField(Instance object, const Field *field, const Value &value) {
    if (field || !object.Class().DerivesFrom(Type::Of<Transform>()))
        return ReadContext::ReadField(object, field, value);
    if (!IsWhole(*referrer) && !MeansParts(Path().back().AsText()))
        return;
    std::vector<std::string_view> names(ownEntries.begin(), ownEntries.end());
    object.Class().ForEachField([&](const Field &known) { names.push_back(known.name); });
    if (const auto *parameters = referrer->GetComponent<TemplateParameters>(); parameters && parameters->meanings)
        for (const auto &[name, meanings] : *parameters->meanings)
            names.push_back(name);
    Report(object.Class().FullName() + " has no such field" + SuggestionFrom(names, Path().back().AsText()));
}

void ObjectTree::Reader::Report(const std::string &problem) {
    After(Path(), file, [&] { file.Report(problem); });
}

// --- The field type ---

class ObjectTreeField final : public FieldType {
public:
    ObjectTreeField() : FieldType(typeid(ObjectTree)) {}

    Value Get(const void *place) const override { return TreeIn(place).source; }
    void Set(void *, const Value &) const override { throw InvalidOperationError("Object trees come from files only"); }
    bool Read(void *place, const Value &value, ReadContext &context) const override {
        ObjectTree &tree = *static_cast<ObjectTree *>(place);
        tree.source = value;
        return ObjectTree::Reader(context, tree).Read(value);
    }
    void Copy(void *to, const void *from, CopyContext &) const override {
        const ObjectTree &original = TreeIn(from);
        ObjectTree copy = original.root ? ObjectTree::CopyOf(*original.root) : ObjectTree();
        copy.source = original.source;
        *static_cast<ObjectTree *>(to) = std::move(copy);
    }

private:
    static const ObjectTree &TreeIn(const void *place) { return *static_cast<const ObjectTree *>(place); }
};

}

const FieldType &Foundation::Detail::FieldKind<Hostside::ObjectTree>::Get() {
    static const Hostside::ObjectTreeField type;
    return type;
}
