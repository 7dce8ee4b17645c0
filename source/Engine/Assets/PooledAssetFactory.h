#pragma once

#include "Engine/Assets/AssetFactory.h"
#include "Engine/Assets/SceneObjectPool.h"
#include "Hostside/Scene/Transform.h"

namespace Norvex::Utils::Factory {

// An asset factory that loads each template once, and reuses the copies that are given back.
template <typename KeyType, typename DefinitionType>
class PooledFactory : public AssetFactory<KeyType, DefinitionType> {
public:
    AssetService::Loaded<SceneObject> CreateByType(const KeyType &key) override {
        const WeakReference &prototype = this->GetDefinitionByType(key).Template();
        AssetService::Loaded<SceneObject> &load = templates[key];
        // A load that has failed is tried again.
        if (!load || (load->HasValue() && !load->Value()))
            load = Services::Asset()->Load<SceneObject>(prototype);
        const AssetService::Loaded<SceneObject> created = this->CreateFrom(load);
        // Shows the object after the caller's callback has set it up: callbacks run in reverse order, and this one is
        // added first.
        created->WithValue([](const Ref<SceneObject> &object) {
            if (object)
                object->SetActive(true);
        });
        return created;
    }

    // Hides the object, and takes it from its parent back into the pool.
    void Release(SceneObject &object) {
        object.SetActive(false);
        object.GetTransform()->SetParent(nullptr, false);
        pool.Release(object);
    }
    // Destroys all copies, also those in use.
    void DestroyAll() { pool.DestroyAll(); }

    static void Describe(TypeDescription<PooledFactory> type) {
        type.template Base<AssetFactory<KeyType, DefinitionType>>();
    }

protected:
    SceneObject *InstantiateTemplate(SceneObject &prototype) override { return pool.Get(prototype); }

private:
    SceneObject *Allocate(SceneObject &prototype) {
        SceneObject *object = Instantiate(&prototype);
        object->SetName(object->Name() + " (Pooled)");
        return object;
    }

    std::map<KeyType, AssetService::Loaded<SceneObject>> templates;
    SceneObjectPool pool{Delegate(this, &PooledFactory::Allocate)};
};

}
