#pragma once

#include "Engine/Assets/AssetService.h"
#include "Engine/Assets/SceneObjectDefinition.h"
#include "Engine/Services/Services.h"

namespace Norvex {

// Creates scene objects, such as popups and effects, from a designers' list with a definition for each key. Subclasses
// place them in the scene:
//
//     class CanvasEffectFactory final : public AssetFactory<int32_t, CanvasEffectDefinition> {
//         SceneObject *InstantiateTemplate(SceneObject &prototype) override;
//     };
template <typename KeyType, typename DefinitionType>
class AssetFactory : public DataAsset {
public:
    const std::vector<Ref<DefinitionType>> &Definitions() const { return definitions; }
    // Returns null if no definition has the key.
    DefinitionType *FindDefinition(const KeyType &key) { return Lookup().Find(key); }
    // Throws a MissingKeyError if no definition has the key.
    DefinitionType &GetDefinitionByType(const KeyType &key) { return Lookup().Get(key); }
    // Creates the object for this key. The future gets null if the template can't be loaded.
    virtual AssetService::Loaded<SceneObject> CreateByType(const KeyType &key) {
        return CreateFrom(Services::Asset()->Load<SceneObject>(GetDefinitionByType(key).Template()));
    }

    static void Describe(TypeDescription<AssetFactory> type) {
        type.template Base<DataAsset>().template Field<&AssetFactory::definitions>("definitions");
    }

protected:
    virtual SceneObject *InstantiateTemplate(SceneObject &prototype) { return Instantiate(&prototype); }
    // Instantiates the template as soon as it is loaded.
    AssetService::Loaded<SceneObject> CreateFrom(const AssetService::Loaded<SceneObject> &load) {
        using Object = Future<Ref<SceneObject>>;
        const auto created = std::make_shared<Object>();
        const auto finish = [this, created](const Ref<SceneObject> &loaded) {
            created->SetValue(loaded ? InstantiateTemplate(*loaded) : nullptr);
        };
        load->WithValue(typename Object::Callback(this, finish));
        return created;
    }

private:
    const DefinitionLookup<KeyType, DefinitionType> &Lookup() {
        if (!lookup)
            lookup.emplace(definitions);
        return *lookup;
    }

    std::vector<Ref<DefinitionType>> definitions;
    std::optional<DefinitionLookup<KeyType, DefinitionType>> lookup;
};

}
