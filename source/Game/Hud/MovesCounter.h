#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Engine/Sound/SoundDefinition.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Binding/Observer.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Shows the number of a TweenedValueModel, with a small pop at every change.
class NumberUpdater : public Norvex::Observer {
public:
    static void Describe(TypeDescription<NumberUpdater> type);

protected:
    void UpdateFromTarget(Norvex::Observable &observable) override;

    Ref<Label> textComponent;

private:
    std::optional<int32_t> shown;
};

// The points of the level. Hidden until the win on boards of the second engine, as nothing brings points there before.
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
    // While the counter is bound, doobers that fly to it find it under this key in the TransformService.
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
    // Effects for the moves that are left after a win: whenever one of them flies to the board, the next effect is
    // played.
    std::vector<Ref<ParticleSystem>> consumeEffect;

    size_t consumeEffectIndex = 0;
    Ref<Norvex::IComponentBinder> componentBinder;
    // The handler that warns of the last five moves. Registered only while the counter is bound, so that a hidden
    // counter doesn't warn, too.
    Norvex::BusHandlers handlers;
};

class InLevelMovesUpdater final : public BaseInLevelMovesUpdater {
public:
    static void Describe(TypeDescription<InLevelMovesUpdater> type);
};

}
