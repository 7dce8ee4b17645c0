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

// These make a product, from a data record or from nothing.
template <typename ProductType, typename... DataType>
class IFactory {
public:
    virtual ~IFactory() = default;
    virtual ProductType *Create(const DataType &...data) = 0;
};
template <typename ProductType, typename... DataType>
class IObjectPool {
public:
    virtual ~IObjectPool() = default;
    virtual ProductType *AllocateFromPool(const DataType &...data) = 0;
    virtual void ReleaseToPool(IPooledObject &pooled) = 0;
};
template <typename ProductType, typename... DataType>
class IPooledFactory : public IObjectPool<ProductType, DataType...>, public IFactory<ProductType, DataType...> {};

// Makes things from data records with templates that are loaded already, and uses their scene objects again. A factory
// for one kind adds the function that sets them up:
//
//     IslandObject *IslandFactory::Create(const IslandObjectData &data) {
//         SceneObject *object = Take(data.type);
//         ...
template <typename ProductType, typename DataType, typename KeyType,
          typename DefinitionType = ISceneObjectDefinition<KeyType>>
class PooledFactory : public Target, public IPooledFactory<ProductType, DataType> {
public:
    using Templates = std::map<KeyType, Ref<SceneObject>>;

    // New objects are placed under the parent.
    explicit PooledFactory(Transform *poolParent = nullptr) : poolParent(poolParent) {}
    template <typename Definitions>
    PooledFactory(Transform *poolParent, const Definitions &definitions, Templates templates = {})
        : poolParent(poolParent), definitions(definitions), templates(std::move(templates)) {}

    ProductType *AllocateFromPool(const DataType &data) final { return this->Create(data); }
    // Hides it.
    void ReleaseToPool(IPooledObject &pooled) override {
        pooled.ContentRoot()->SetActive(false);
        objectPool.Release(*pooled.ContentRoot());
    }

    bool ContainsDefinition(const KeyType &key) const { return definitions.Find(key) != nullptr; }
    // None where the key has no definition of the class.
    template <typename Wanted = DefinitionType>
    Wanted *LookupDefinition(const KeyType &key) const {
        return dynamic_cast<Wanted *>(definitions.Find(key));
    }

protected:
    virtual SceneObject *Allocate(SceneObject &prototype) { return Instantiate(&prototype, poolParent.Get()); }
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
    Ref<Transform> poolParent;
    DefinitionLookup<KeyType> definitions;
    Templates templates;
    SceneObjectPool objectPool{Delegate(this, &PooledFactory::Allocate)};
};

}
