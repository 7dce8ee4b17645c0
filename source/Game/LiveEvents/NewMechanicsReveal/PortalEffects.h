#pragma once

#include "Game/EventKit/Components/FeaturePreWarmer.h"
#include "Game/Hud/IActiveBoosterOverlaySortingLayerTarget.h"
#include "Game/LiveEvents/NewMechanicsReveal/INewMechanicsRevealQuestModel.h"
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsAssets.h"
#include "Game/UI/Binding/UiBindableEffect.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Pictures/RenderToSprite.h"
#include "Hostside/Drawing/Drawable.h"

// What shows that the portal is open: a glow on the play buttons, and a frame around the level and the map. Each makes
// its picture from a template of the event when it is first turned on.
namespace Tarrowby {

// Keeps one instance of a template until the event changes.
class NewMechanicsRevealDynamicTemplate {
public:
    SceneObject &GetInstanceOrInstantiate(const std::string &eventId, const SceneObject &model, Transform &parent);
    bool HasTemplateInstance() const { return bool(templateInstance); }

private:
    Ref<SceneObject> templateInstance;
    std::string templateEventId;
};

// Belongs on the root object of a play button's effect. Passes Bind and Unbind on to renderToSprite, if that is set.
class NewMechanicsRevealPlayButtonVFX final : public Component {
public:
    void Bind() const;
    void Unbind() const;
    static void Describe(TypeDescription<NewMechanicsRevealPlayButtonVFX> type);

protected:
    void OnCreated() override { Bind(); }

private:
    Ref<Norvex::RenderToSpriteBase> renderToSprite;
};

// Belongs on the root object of the frame that surrounds a level while the portal is open. Holds the frame's sorting
// group.
class NewMechanicsRevealInGamePortalOverlayVFX final : public Component {
public:
    Ref<SortingGroup> sortingGroup;
    static void Describe(TypeDescription<NewMechanicsRevealInGamePortalOverlayVFX> type);
};

// The base class of the effects. Listens to the portal's event while it is bound.
class PortalEffect : public UiBindableEffect {
public:
    void Bind() override;
    void Unbind() override;
    bool ShouldBeDisplayed() const final;

protected:
    using TemplateField = Ref<SceneObject> NewMechanicsAssets::*;

    // The event with a portal, or null if there is none.
    static INewMechanicsRevealQuestModel *Portal() { return INewMechanicsRevealQuestModel::Current(); }
    // Whether the effect belongs in the player's current world. Called only while the portal is open.
    virtual bool FitsHere() const { return true; }
    // Returns the instance of `model`, and makes it if there is none yet. Null if the event isn't active, or `model` is
    // null.
    SceneObject *InstanceOf(const SceneObject *model);
    const SceneObject *TemplateIn(TemplateField field) const;

    NewMechanicsRevealDynamicTemplate newMechanicsRevealDynamicTemplate;
};

// --- Play buttons ---

class PortalPlayButtonEffect : public PortalEffect {
public:
    void Bind() override;
    void Unbind() override;

protected:
    virtual const SceneObject *GetTemplate() const = 0;
    // Returns whether there is an instance afterwards.
    bool InstantiateVfxTemplate();

private:
    Ref<NewMechanicsRevealPlayButtonVFX> newMechanicsRevealPlayButtonVFX;
};

// A play button's effect that waits for the event's assets if they are still being loaded, and logs what is missing.
class AbstractNewMechanicsRevealUiBindablePlayButtonEffect : public PortalPlayButtonEffect {
public:
    enum class DisplayingPlaces : int32_t { DefaultContentOnly, SideContentOnly, All };

    void Bind() override;
    void TurnOn() override;

    static void Describe(TypeDescription<AbstractNewMechanicsRevealUiBindablePlayButtonEffect> type);

protected:
    bool FitsHere() const override;

private:
    void TryInstantiateVfxTemplate();
    void OnPreWarmingFinished(FeaturePreWarmer::PreWarmingFinishedEvent &event);
    void Report(std::string_view what) const;

    // Names the place of the effect in log messages.
    std::string debugContext;
    DisplayingPlaces displayingPlaces = DisplayingPlaces::DefaultContentOnly;
    std::string bindEventId;
    Norvex::BusHandlers handlers;
};

// A play button's effect that keeps its look when another event begins. If it is turned on before the event's assets
// are loaded, it shows nothing until it is turned on again.
class SimplePortalPlayButtonEffect : public PortalPlayButtonEffect {
public:
    void TurnOn() override;
    static void Describe(TypeDescription<SimplePortalPlayButtonEffect> type);

private:
    bool hasInstantiatedVfxTemplate = false;
};

template <typename Form, Ref<SceneObject> NewMechanicsAssets::*field>
class PortalPlayButtonEffectOf final : public Form {
public:
    static void Describe(TypeDescription<PortalPlayButtonEffectOf> type) { type.template Base<Form>(); }

protected:
    const SceneObject *GetTemplate() const override { return this->TemplateIn(field); }
};

// --- Frames ---

// The base class of the frames. A frame is a band along a closed spline, whose first four knots are moved to the
// corners of the effect's area.
class PortalFrameEffect : public PortalEffect {
public:
    void Bind() override;
    void Unbind() override;
    void TurnOn() override;
    void TurnOff() override;

protected:
    // Creates the frame. Returns false if the event has none.
    virtual bool MakeFrame() = 0;

private:
    void OnScreenOrientationChange();
    void ScreenAdjust();

    bool isOn = false;
    Norvex::BusHandlers handlers;
};

class NewMechanicsRevealUiBindableInGameOverlayEffect final : public PortalFrameEffect,
                                                              public IActiveBoosterOverlaySortingLayerTarget {
public:
    void SetSortingLayerName(const std::string &name) override;
    std::string OriginalSortingLayer() const override { return originalSortingLayer; }

    static void Describe(TypeDescription<NewMechanicsRevealUiBindableInGameOverlayEffect> type);

protected:
    bool FitsHere() const override;
    bool MakeFrame() override;

private:
    Ref<SortingGroup> frame;
    std::string originalSortingLayer;
    std::string currentSortingLayer;
};

class NewMechanicsRevealUiBindableMapOverlayEffect final : public PortalFrameEffect {
public:
    static void Describe(TypeDescription<NewMechanicsRevealUiBindableMapOverlayEffect> type);

protected:
    bool FitsHere() const override { return !isSideContent || Portal()->AllowInSideContent(); }
    bool MakeFrame() override;

private:
    // Whether the effect is on the map of a side world.
    bool isSideContent = false;
    SortingLayerNumber sortingLayer;
};

}
