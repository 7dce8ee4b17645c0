#pragma once

#include "Engine/Assets/SceneObjectDefinition.h"
#include "Engine/Assets/SceneObjectPool.h"
#include "Hostside/Scene/Instantiate.h"

#include <map>

namespace Norvex {

// What a pooled factory makes and takes back. The content root is the scene object that carries it.
class IPooledObject {
public:
    virtual ~IPooledObject() = default;
    virtual SceneObject *ContentRoot() const = 0;
};

// Makes things from data records with templates that are loaded already, and uses their scene objects again. A factory
// for one kind adds the function that sets them up:
//
//     IslandObject *IslandFactory::Create(const IslandObjectData &data) {
//         SceneObject *object = Take(data.type);
//         ...
template <typename KeyType>
class PooledFactory : public Target {
public:
    using Definition = ISceneObjectDefinition<KeyType>;
    using Templates = std::map<KeyType, Ref<SceneObject>>;

    // New objects are placed under the parent.
    template <typename Definitions>
    PooledFactory(Transform *poolParent, const Definitions &definitions, Templates templates)
        : poolParent(poolParent), definitions(definitions), templates(std::move(templates)) {}

    // Hides it.
    void ReleaseToPool(IPooledObject &pooled) {
        pooled.ContentRoot()->SetActive(false);
        objectPool.Release(*pooled.ContentRoot());
    }

protected:
    // None where the key has no definition of the class.
    template <typename DefinitionType = Definition>
    DefinitionType *LookupDefinition(const KeyType &key) const {
        return dynamic_cast<DefinitionType *>(definitions.Find(key));
    }
    // A copy of the key's template, shown; none where there is no template.
    SceneObject *Take(const KeyType &key) {
        const auto prototype = templates.find(key);
        if (prototype == templates.end() || !prototype->second)
            return nullptr;
        SceneObject *object = objectPool.Get(*prototype->second);
        object->SetActive(true);
        return object;
    }

private:
    SceneObject *Allocate(SceneObject &prototype) { return Instantiate(&prototype, poolParent.Get()); }

    Ref<Transform> poolParent;
    DefinitionLookup<KeyType> definitions;
    Templates templates;
    SceneObjectPool objectPool{Delegate(this, &PooledFactory::Allocate)};
};

}
