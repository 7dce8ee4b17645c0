#pragma once

#include "Engine/Assets/SceneObjectDefinition.h"
#include "Engine/Assets/SceneObjectPool.h"
#include "Hostside/Scene/Instantiate.h"

#include <map>

namespace Norvex {

// An object that a pooled factory creates and takes back for reuse.
class IPooledObject {
public:
    virtual ~IPooledObject() = default;
    virtual SceneObject *ContentRoot() const = 0;
};

// Creates a product from its data records.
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

// Creates products from data records, reusing copies of loaded templates. A subclass sets up each product in Create:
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
    void ReleaseToPool(IPooledObject &pooled) override {
        pooled.ContentRoot()->SetActive(false);
        objectPool.Release(*pooled.ContentRoot());
    }

    bool ContainsDefinition(const KeyType &key) const { return definitions.Find(key) != nullptr; }
    // Returns null if the key has no definition of this class.
    template <typename Wanted = DefinitionType>
    Wanted *LookupDefinition(const KeyType &key) const {
        return dynamic_cast<Wanted *>(definitions.Find(key));
    }

protected:
    virtual SceneObject *Allocate(SceneObject &prototype) { return Instantiate(&prototype, poolParent.Get()); }
    // Returns a copy of the key's template, visible; null if there is no template.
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
