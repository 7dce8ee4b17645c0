#pragma once

#include "Engine/Assets/AssetFactory.h"
#include "Engine/Services/Blocker.h"
#include "Hostside/Canvas/Image.h"

// Factories for screens, popups and effects. Their definitions say which template each is made from:
//
//     {
//         "type": "PopupFactory",
//         "definitions": ["#message"],
//         "#message": { "type": "PopupDefinition", "id": 117, "template": "ui/BasicMessage" }
//     }
//
// The game's factories gather their definitions from the features' folders: see content/README.md.
namespace Norvex {

struct PopupConfig;

// These two components mark the parents of the views and of the effects that the factories create.
struct CanvasViewContainer final : Component {
    static void Describe(TypeDescription<CanvasViewContainer> type);
};
struct CanvasEffectContainer final : Component {
    static void Describe(TypeDescription<CanvasEffectContainer> type);
};

// The parent of popups. ShowOverlay covers the screen with a picture and blocks input.
class PopupContainer final : public Blocker {
public:
    bool IsActive() const;
    void ShowOverlay();

    static void Describe(TypeDescription<PopupContainer> type);

private:
    Ref<RawImage> popupOverlayImage;
    Color overlayColor = Color::Black;
    float fadeTime = 0;
};

// The id of a screen, popup or effect, and the template from which it is made.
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
    // Whether the player can go on playing while the popup is shown.
    bool Toast() const { return toast; }
    // If true, a player without a connection gets a message instead of this popup.
    bool RequiresConnectivity() const { return requiresConnectivity; }

    static void Describe(TypeDescription<PopupDefinition> type);

private:
    bool toast = false;
    bool requiresConnectivity = false;
};

struct PopupOverrideDefinition {
    static void Describe(TypeDescription<PopupOverrideDefinition> type);

    Ref<PopupDefinition> defaultPopupDefinition;
    WeakReference OverrideTemplate;
};

// Replacement templates for some popups, such as those of another world.
class PopupOverrideGroup final : public DataAsset {
public:
    static void Describe(TypeDescription<PopupOverrideGroup> type);

    std::vector<PopupOverrideDefinition> overrideGroup;
};

template <typename Container, typename Definition = CanvasDefinition>
class CanvasFactory : public AssetFactory<int32_t, Definition> {
    using Base = AssetFactory<int32_t, Definition>;

public:
    // Returns null, instead of throwing, if no definition has the id.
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
using CanvasEffectFactory = CanvasFactory<CanvasEffectContainer>;

class PopupFactory final : public CanvasFactory<PopupContainer, PopupDefinition> {
public:
    // Uses the current override group's template for the popup's type, or else the default one.
    AssetService::Loaded<SceneObject> Create(const PopupConfig &config);

    PopupOverrideGroup *CurrentPopupOverrideGroup() const { return currentGroup.Get(); }
    void SetPopupOverrideGroup(PopupOverrideGroup *group) { currentGroup = group; }

    static void Describe(TypeDescription<PopupFactory> type);

private:
    Ref<PopupOverrideGroup> currentGroup;
};

}
