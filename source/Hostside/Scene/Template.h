#pragma once

#include "Foundation/Asset.h"
#include "Foundation/FieldKinds.h"
#include "Hostside/Scene/SceneObject.h"

#include <memory>

namespace Hostside {

// A tree of scene objects, as designers write it in a file. The objects live in no scene, and serve as models for
// copies. An object looks like this:
//
//     {
//         "name": "Reward",
//         "position": [0, 1.5, 0],
//         "components": {
//             "RewardView": { "title": "Header/Title", "stars": ["Star", "Star 2"], "burst": "effects/Burst" },
//             "AudioSource": { "clip": "sounds/coin" },
//             "AudioSource 2": { "clip": "sounds/chime" }
//         },
//         "children": [
//             { "name": "Header", "active": false, "children": [{ "name": "Title" }] },
//             { "name": "Star", "template": "map/Star" },
//             { "name": "Star 2", "template": "map/Star", "components": { "SpriteView": { "color": "#FFD040" } } }
//         ]
//     }
//
// - "active", "layer" and "tag" may be left out. All further entries are fields of the transform.
// - A component is named by its class. Further ones of that class get a number, as in "AudioSource 2".
// - References to objects and components are paths of names. They begin below the object that holds the reference, then
//   below its parent, and so on up; "." is the object itself. What is not found there is the identifier of an asset.
// - "template" begins with a copy of another template. Components and children that the copy has already are changed,
//   others are added. Deeper children are named by their path.
// - A path may leave out levels: "Card/Body" also finds "Card/Scroll/Page/Body", unless there is a "Card/Body".
// - "parameters" gives short names to what the users of a template set most. Users write them next to "template":
//
//       "parameters": { "text": "Caption:Label.text", "icon": "Icon:Image.sprite", "items": "Row:children" }
//       { "name": "Buy", "template": "store/Button", "text": "Buy", "icon": null }
//
//   Each parameter stands for a "PATH:ENTRY", or a list of them. ENTRY is "Class.field", or any entry that an object
//   may have, even a parameter of its own. Without "PATH:" it belongs to the object itself. A value switches the object
//   at the path on, and null switches it off.
class ObjectTree {
public:
    ObjectTree() = default;
    ObjectTree(ObjectTree &&other) noexcept;
    ObjectTree &operator=(ObjectTree &&other) noexcept;
    ~ObjectTree();

    SceneObject *Root() const { return root; }
    // The tree as it is written in the file.
    const Value &Source() const { return source; }

    // These return a copy that is in no scene yet. CopyFor also gives it a name and the right placement below the new
    // parent.
    static ObjectTree CopyOf(const SceneObject &original);
    static ObjectTree CopyFor(const SceneObject &original, const Transform *parent, bool worldPlacementStays);
    // What a reference to this object leads to: the object itself if it is of the wanted class, otherwise its first
    // component that is. Null if there is none.
    static Object *Pick(SceneObject &object, const Type &wanted);
    // Hands the root object over to the parent, or makes it a root of the active scene. Then its components get their
    // first callbacks.
    SceneObject *EnterScene(Transform *parent) &&;
    // Makes all children of the root object roots of the scene. Their components get their first callbacks when all
    // objects are there.
    void EnterAsRoots(Scene &scene) &&;

private:
    friend class ObjectTreeField;
    class Reader;

    static SceneObject *NewObject(std::string_view name, const Type &transformType, Transform *parent);
    static Component *NewComponent(SceneObject &object, const Type &type);

    SceneObject *root = nullptr;
    Value source;
};

// An object tree of its own, to be copied into the scene as often as needed:
//
//     { "type": "Template", "object": { "components": ... } }
//
// Fields may name a template: a field for a scene object then refers to its root object, and one for a component to
// that object's component. Instantiate copies either. A root object without a name gets the file's.
class Template final : public DataAsset {
public:
    SceneObject *Root() const { return object.Root(); }

    static void Describe(TypeDescription<Template> type);

protected:
    void OnLoaded() override;

private:
    ObjectTree object;
};

// The objects with which a scene begins: { "type": "Scene", "objects": [...] }. The objects may refer to each other.
class SceneTemplate final : public DataAsset {
public:
    // The parent of the objects, which does not enter the scene itself.
    SceneObject *Root() const { return objects.Root(); }

    static void Describe(TypeDescription<SceneTemplate> type);

private:
    ObjectTree objects;
};

}

namespace Foundation::Detail {
template <>
struct FieldKind<Hostside::ObjectTree> {
    static constexpr bool isOpaque = false;
    static const FieldType &Get();
};
}

using namespace Hostside;
