#pragma once

#include "Engine/Assets/AssetFactory.h"

// Which templates screens, popups and effects are made of, and where in the scene they belong:
//
//     {
//         "type": "PopupFactory",
//         "definitions": ["#message"],
//         "#message": { "type": "PopupDefinition", "id": 117, "template": "popups/BasicMessage" }
//     }
//
// The game's factories gather their definitions from the features' folders: see content/README.md.
namespace Norvex {

// These mark the parent of all that a factory makes.
struct CanvasViewContainer final : Component {
    static void Describe(TypeDescription<CanvasViewContainer> type);
};
struct PopupContainer final : Component {
    static void Describe(TypeDescription<PopupContainer> type);
};
struct CanvasEffectContainer final : Component {
    static void Describe(TypeDescription<CanvasEffectContainer> type);
};

// The template behind an id.
class CanvasDefinition : public DataAsset, public ISceneObjectDefinition<int32_t> {
public:
    int32_t Type() const override { return id; }
    const WeakReference &Template() const override { return prototype; }

    static void Describe(TypeDescription<CanvasDefinition> type);

private:
    int32_t id = 0;
    WeakReference prototype;
};

class PopupDefinition final : public CanvasDefinition {
public:
    // The player can go on while it is shown.
    bool Toast() const { return toast; }

    static void Describe(TypeDescription<PopupDefinition> type);

private:
    bool toast = false;
};

template <typename Container, typename Definition = CanvasDefinition>
class CanvasFactory final : public AssetFactory<int32_t, Definition> {
    using Base = AssetFactory<int32_t, Definition>;

public:
    // None also where no definition has the id.
    AssetService::Loaded<SceneObject> CreateByType(const int32_t &id) override {
        if (this->FindDefinition(id))
            return Base::CreateByType(id);
        const auto nothing = std::make_shared<Future<Ref<SceneObject>>>();
        nothing->SetValue(nullptr);
        return nothing;
    }

    static void Describe(TypeDescription<CanvasFactory> type) { type.template Base<Base>(); }

protected:
    SceneObject *InstantiateTemplate(SceneObject &prototype) override {
        return Instantiate(&prototype, ServiceRef<Container>()->GetTransform());
    }
};

using CanvasViewFactory = CanvasFactory<CanvasViewContainer>;
using PopupFactory = CanvasFactory<PopupContainer, PopupDefinition>;
using CanvasEffectFactory = CanvasFactory<CanvasEffectContainer>;

}
