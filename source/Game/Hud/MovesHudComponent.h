#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Text/Label.h"

namespace Norvex {
class Observable;
}

namespace Tarrowby {

struct AddMoves;
class GameMoves;

// A feature that adds effects to the moves counter while it is shown.
class IMovesHudFeature {
public:
    virtual ~IMovesHudFeature() = default;
    virtual void Bind(Label *label) = 0;
    virtual void Unbind() = 0;
};

// Celebrates the moves that a coin flip has won. While they are counted up from 0, the counter plays a clip and an
// effect at each number.
class CoinFlipMovesHudFeature final : public Component, public IMovesHudFeature {
public:
    void Bind(Label *label) override;
    void Unbind() override;
    void PlayHitAndBurstAnimations();
    void ClearVfx();

    static void Describe(TypeDescription<CoinFlipMovesHudFeature> type);

private:
    void OnAddMoves(AddMoves &event);
    void OnMovesChanged(Norvex::Observable &);

    Ref<RectTransform> burstVfxContainer;
    Ref<SceneObject> burstVfxTemplate;
    Ref<ClipPlayer> movesAnimationComponent;
    Ref<AnimationClip> movesHudHitAnimationClip;

    // How many moves a coin flip has won; unset while none are being counted up.
    std::optional<int32_t> addMovesTotalAmount;
    int32_t addMovesPreviousValue = 0;
    Ref<Label> movesLabel;
    Ref<GameMoves> gameMovesObservable;
    std::vector<Ref<SceneObject>> instantiatedBurstVfxList;
    Norvex::BusHandlers handlers;
};

// The counter of the moves, registered under the key MovesHud.
class MovesHudComponent final : public Norvex::AbstractBindableComponent {
public:
    RectTransform *MovesTextRectTransform() const { return movesTextRectTransform.Get(); }
    // May be null.
    Tarrowby::CoinFlipMovesHudFeature *CoinFlipMovesHudFeature() const { return coinFlipMovesHudFeature.Get(); }

    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<MovesHudComponent> type);

private:
    Ref<RectTransform> movesTextRectTransform;
    Ref<Label> movesLabel;
    Ref<Tarrowby::CoinFlipMovesHudFeature> coinFlipMovesHudFeature;

    std::vector<Ref<IMovesHudFeature>> movesHudFeatures;
};

}
