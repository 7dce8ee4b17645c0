#pragma once

#include "Game/UI/AbstractDebugMenuWidget.h"

// Tools that show what a live event has come to, and change it. Each takes the first event of its kind.
namespace Tarrowby {

// The card that is being played, and what it would be for another player.
class StampCardGemEventDebugWidget final : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(SceneObject &root) override;

    static void Describe(TypeDescription<StampCardGemEventDebugWidget> type);
};

// How far the player is with each of the daily tasks, which can be changed.
class DailySpecialsDebugWidget final : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(SceneObject &root) override;

    static void Describe(TypeDescription<DailySpecialsDebugWidget> type);
};

// Dresses the two offers in another theme.
class DualOffersGemDebugWidget final : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(SceneObject &root) override;

    static void Describe(TypeDescription<DualOffersGemDebugWidget> type);
};

}
