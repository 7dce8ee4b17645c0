#pragma once

#include "Engine/Assets/AssetService.h"
#include "Engine/Assets/SceneObjectDefinition.h"
#include "Engine/Services/Services.h"
#include "Foundation/FieldKinds.h"

#include <optional>

namespace Norvex {

// A designers' list of definitions that makes scene objects by their keys: popups, canvases, effects. A class for one
// kind of them says where its objects belong:
//
//     class CanvasEffectFactory final : public AssetFactory<int32_t, CanvasEffectDefinition> {
//         SceneObject *InstantiateTemplate(SceneObject &prototype) override;
//     };
template <typename KeyType, typename DefinitionType>
class AssetFactory : public DataAsset {
public:
    const std::vector<Ref<DefinitionType>> &Definitions() const { return definitions; }
    // A key that no definition has is a MissingKeyError.
    DefinitionType &GetDefinitionByType(const KeyType &key) {
        if (!lookup)
            lookup.emplace(definitions);
        if (DefinitionType *definition = lookup->Find(key))
            return *definition;
        throw MissingKeyError("\"" + Name() + "\" has no definition " + Convert<std::string>(key));
    }
    // None where the template can't be loaded.
    AssetService::Loaded<SceneObject> CreateByType(const KeyType &key) {
        using Object = Future<Ref<SceneObject>>;
        const auto created = std::make_shared<Object>();
        const WeakReference prototype = GetDefinitionByType(key).Template();
        const auto finish = [this, created](const Ref<SceneObject> &loaded) {
            created->SetValue(loaded ? InstantiateTemplate(*loaded) : nullptr);
        };
        Services::Asset()->Load<SceneObject>(prototype)->WithValue(typename Object::Callback(this, finish));
        return created;
    }

    static void Describe(TypeDescription<AssetFactory> type) {
        type.template Base<DataAsset>().template Field<&AssetFactory::definitions>("definitions");
    }

protected:
    virtual SceneObject *InstantiateTemplate(SceneObject &prototype) { return Instantiate(&prototype); }

private:
    std::vector<Ref<DefinitionType>> definitions;
    std::optional<DefinitionLookup<KeyType, DefinitionType>> lookup;
};

}
