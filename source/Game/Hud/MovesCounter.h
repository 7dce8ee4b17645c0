#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Engine/Sound/SoundDefinition.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Binding/Observer.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Shows the number that a model of the level counts to, with a small pop at every change.
class NumberUpdater : public Norvex::Observer {
public:
    static void Describe(TypeDescription<NumberUpdater> type);

protected:
    void UpdateFromTarget(Norvex::Observable &observable) override;

    Ref<Label> textComponent;

private:
    std::optional<int32_t> shown;
};

// The points of the level. On boards that play on nothing brings any before the win: until then it is hidden.
class BaseInLevelScoreUpdater : public NumberUpdater {
public:
    static void Describe(TypeDescription<BaseInLevelScoreUpdater> type);

protected:
    void OnStart() override;
    void UpdateFromTarget(Norvex::Observable &observable) override;
};

class InLevelScoreUpdater final : public BaseInLevelScoreUpdater {
public:
    static void Describe(TypeDescription<InLevelScoreUpdater> type);
};

// The moves that are left. The last five have another colour; when they begin, a clip and a sound warn of it.
class BaseInLevelMovesUpdater : public NumberUpdater, public Norvex::IBindableComponent {
public:
    // While it is bound, what flies to the counter finds it under this number in the TransformService.
    static constexpr int32_t TRANSFORM_USAGE = 6;

    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<BaseInLevelMovesUpdater> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;
    void OnStart() override;
    void UpdateFromTarget(Norvex::Observable &observable) override;

private:
    void OnLastFiveMoves();
    void OnConsumeMove();

    Color usualColor;
    Color warningColor;
    Ref<ClipPlayer> moveWarningAnim;
    Ref<AnimationClip> moveWarningClip;
    Ref<Norvex::SoundDefinition> moveWarningSound;
    // For the moves that are left after a win and fly to the board, in turn.
    std::vector<Ref<ParticleSystem>> consumeEffect;

    size_t consumeEffectIndex = 0;
    Ref<Norvex::IComponentBinder> componentBinder;
    // Each way of holding the screen has a counter. Only the one that is seen warns.
    Norvex::BusHandlers handlers;
};

class InLevelMovesUpdater final : public BaseInLevelMovesUpdater {
public:
    static void Describe(TypeDescription<InLevelMovesUpdater> type);
};

}
