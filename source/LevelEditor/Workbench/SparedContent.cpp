/*
 * Unloads game content while keeping what is still in use. A walk starts from the given object,
 * the spared folders and the unsaved assets, then follows references from asset to asset and notes
 * the files it meets. Only then is the folder tree unloaded around those files. The starting
 * points must be visited before Finish, and the set of reached files is complete only after it.
 */
#include "LevelEditor/Workbench/SparedContent.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Template.h"
#include "LevelEditor/Files/AssetStore.h"

#include <set>
#include <unordered_map>
#include <unordered_set>

namespace LevelEditor {

namespace {

// Finds all that can be reached through described fields.
class ReferenceWalk final : public WriteContext {
public:
    // Maps the root object of each template to the template, as a reference to an object doesn't
    // tell which template holds it.
    explicit ReferenceWalk(ContentLoader &content) : content(content) {
        for (const std::string &identifier : content.Identifiers()) {
            for (const AssetLoader::Part &part : content.PartsOf(identifier)) {
                if (const auto *const model = dynamic_cast<const Template *>(part.asset.Get()))
                    templates[model->Root()] = model;
            }
        }
    }

    void Visit(const SceneObject &object) {
        for (const Component *component : object.GetComponentsInChildren<Component>(true))
            Visit(*component);
    }
    void VisitFolder(std::string_view folder) {
        for (const std::string &identifier : content.Identifiers(folder)) {
            for (const AssetLoader::Part &part : content.PartsOf(identifier))
                ReferenceTo(*part.asset);
        }
    }
    void VisitUnsaved() {
        for (const Ref<DataAsset> &asset : AssetStore::Current().Unsaved())
            ReferenceTo(*asset);
    }
    void Finish() {
        // Visiting an asset may append to the list, so the loop uses an index and asks for the
        // size each time. Iterators could become invalid.
        for (size_t i = 0; i < waiting.size(); ++i)
            Visit(*waiting[i]);
    }

    // The identifiers of the files that were reached, without the "#name" of a part.
    std::set<std::string, std::less<>> reached;

private:
    // Nothing is saved here: writing the fields serves to have each reference handed to
    // ReferenceTo.
    void Visit(const Object &object) {
        try {
            WriteFields(Instance::Of(const_cast<Object &>(object)), *this);
        } catch (const Error &) {
            // Thrown by components that only exist at run time: they have no fields to visit.
        }
    }

    // Components and scene objects have no file of their own, so they count through the template
    // that contains them.
    Value ReferenceTo(const Object &object) override {
        if (const auto *const asset = dynamic_cast<const DataAsset *>(&object))
            Reach(*asset);
        else if (const auto *const component = dynamic_cast<const Component *>(&object))
            ReachModel(component->Host());
        else if (const auto *const sceneObject = dynamic_cast<const SceneObject *>(&object))
            ReachModel(sceneObject);
        return {};
    }
    void Reach(const DataAsset &asset) {
        // Marking the asset before its references are followed ends cycles: if A refers to B and B
        // to A, the second visit to A stops here.
        if (!seen.insert(&asset).second)
            return;
        // "Blocks/Oak#Leaf" is noted as "Blocks/Oak", since unloading works on whole files. An
        // asset without an identifier is not noted, but still queued, because it may refer to
        // others that have one.
        if (const std::string &identifier = asset.Identifier(); !identifier.empty())
            reached.insert(identifier.substr(0, identifier.find('#')));
        waiting.push_back(&asset);
        // The objects of a template are no fields of it, so they are visited here.
        if (const auto *const model = dynamic_cast<const Template *>(&asset); model && model->Root())
            Visit(*model->Root());
    }
    // Counts the object's template as reached. Objects in a scene have none.
    void ReachModel(const SceneObject *object) {
        if (!object || object->GetScene())
            return;
        // The lookup goes by the root, so a reference to any inner object keeps the whole
        // template.
        const SceneObject *const root = object->GetTransform()->Root()->Host();
        if (const auto model = templates.find(root); model != templates.end())
            Reach(*model->second);
    }

    ContentLoader &content;
    std::unordered_map<const SceneObject *, const Template *> templates;
    std::unordered_set<const Object *> seen;
    // Entries are never removed, as Finish goes through them by index.
    std::vector<const DataAsset *> waiting;
};

// Unloads the folder, as a whole if nothing in it is to stay.
void UnloadFolder(ContentLoader &content, const std::string &folder, const std::set<std::string, std::less<>> &kept) {
    // The slash keeps "Blocks" from matching "Blocks2/Oak". An empty folder name stands for the
    // root, and every path begins with its empty prefix.
    const std::string begin = folder.empty() ? "" : folder + "/";
    // The set is sorted, so if the first entry not below the prefix doesn't start with it, no
    // entry does, and the folder can go as a whole.
    const auto first = kept.lower_bound(begin);
    if (first == kept.end() || !first->starts_with(begin))
        return content.Unload(folder);
    // Accepts direct entries only: for "Blocks/", it takes "Blocks/Oak" but not "Blocks/Wood/Oak",
    // which has a further slash.
    const auto liesHere = [&](const std::string &path) {
        return path.size() > begin.size() && path.starts_with(begin) && path.find('/', begin.size()) == path.npos;
    };
    for (const std::string &inner : content.Folders()) {
        if (liesHere(inner))
            UnloadFolder(content, inner, kept);
    }
    for (const std::string &identifier : content.Identifiers(folder)) {
        // Files deeper down are left to the recursion above, which may have unloaded their folder
        // in one go.
        if (liesHere(identifier) && !kept.contains(identifier))
            content.Unload(identifier);
    }
}

}

void UnloadContentExcept(const SceneObject &users, const std::vector<std::string_view> &folders) {
    ContentLoader &content = ContentLoader::Current();
    ReferenceWalk walk(content);
    walk.Visit(users);
    for (const std::string_view folder : folders)
        walk.VisitFolder(folder);
    walk.VisitUnsaved();
    walk.Finish();
    UnloadFolder(content, "", walk.reached);
}

}
