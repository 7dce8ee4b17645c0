#include "Game/Boosters/PreGameInventoryBoosterUIFlow.h"

#include "Game/Boosters/BoardBoosterTweener.h"
#include "Game/Boosters/PlusXMovesEffect.h"
#include "Game/Configuration/PreLevelPopupConfig.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/SelectedBoosters.h"
#include "Game/Player/User.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "MatchGame/Commands/BlockCommands.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"

namespace Tarrowby {

using namespace MatchGame;
using Norvex::Services;

void PreGameInventoryBoosterUIFlow::Begin(const Action &onComplete) {
    numBoosters = 0;
    boosterContainer.clear();
    canvasEffectsToPlay.clear();
    onFlowComplete = onComplete;
    ProcessBoosters();
    Apply();
}

// In the order in which they were offered; all others come last.
static std::vector<std::string> OrderedNames() {
    const auto &offered = Services::Config()->Get<PreLevelPopupConfig>()->PreGameBoosterNames;
    std::vector<std::string> names = Boosters::PreGameBoosters();
    std::ranges::stable_sort(names, {}, [&](const std::string &name) { return std::ranges::find(offered, name); });
    return names;
}

void PreGameInventoryBoosterUIFlow::ProcessBoosters() {
    const User &user = *Norvex::ServiceRef<User>();
    const auto *selectedBoosters = user.GetComponent<SelectedBoosters>();
    for (const std::string &name : OrderedNames()) {
        IBooster *booster = user.GetComponent<Inventory>()->Boosters()[name];
        if (!booster)
            continue;
        if (const int32_t count = selectedBoosters->GetCount(name))
            Add(*booster, count, count, false);
        // Timed ones that go onto the board have a show of their own.
        if (booster->IsTimeModifierActive() && PlusXMovesEffect::TypeFor(name))
            Add(*booster, 1, 0, true);
        // For free, as many as that is worth.
        if (booster->IsUnlimitedModifierActive())
            Add(*booster, booster->UnlimitedAmount(), 0, true);
    }
    // The next level is chosen for anew.
    selectedBoosters->Reset();
}

void PreGameInventoryBoosterUIFlow::Add(IBooster &booster, int32_t count, int32_t price, bool timed) {
    const Use use{booster.CreateTrackableBooster(std::string(Boosters::PREGAME_BOOSTERS), price, timed, false), count};
    if (PlusXMovesEffect::TypeFor(booster.Key()))
        return canvasEffectsToPlay.push_back(use);
    boosterContainer.push_back(use);
    numBoosters += count;
}

void PreGameInventoryBoosterUIFlow::Apply() {
    if (boosterContainer.empty())
        return PlayCanvasEffects();
    try {
        for (const Use &use : std::vector(boosterContainer))
            AddToBoard(use);
    } catch (...) {
        Norvex::CaughtExceptionLogger::Error<PreGameInventoryBoosterUIFlow>();
        numBoosters = 0;
        PlayCanvasEffects();
    }
}

void PreGameInventoryBoosterUIFlow::AddToBoard(Use use) {
    use.booster.Use(true, false);
    for (int32_t i = 0; i < use.count; ++i) {
        AddBoosterToBoard event;
        event.BoosterName = event.BoosterConst = use.booster.Booster().Key();
        event.OnReplaceBlock = Delegate(this, &PreGameInventoryBoosterUIFlow::ShowBoardBoosterEffect);
        event.OnComplete = Delegate(this, &PreGameInventoryBoosterUIFlow::OnBoosterAdded);
        Services::Event()->Dispatch(event);
    }
}

void PreGameInventoryBoosterUIFlow::OnBoosterAdded() {
    if (numBoosters > 0 && --numBoosters == 0)
        PlayCanvasEffects();
}

void PreGameInventoryBoosterUIFlow::ShowBoardBoosterEffect(MorphBlock &command, BoardController &board,
                                                           const Action &onComplete) {
    command.options.animIn = boosterSpawnParameter.Get();
    auto *tweener = Norvex::ServiceRef<Norvex::IUserInterfaceService>()->ComponentRegistry().Get<BoardBoosterTweener>(
        UIComponentRegistryKey::PreGameBoosterTweener);
    if (tweener)
        tweener->Play(command, board, onComplete);
    else
        onComplete();
}

// One after another.
void PreGameInventoryBoosterUIFlow::PlayCanvasEffects() {
    if (canvasEffectsToPlay.empty())
        return OnFinished();
    Use next = canvasEffectsToPlay.front();
    canvasEffectsToPlay.pop_front();
    next.booster.Use(true, false);
    Norvex::ServiceRef<Norvex::IUserInterfaceService>()->PlayCanvasEffect(
        PlusXMovesEffect::TypeFor(next.booster.Booster().Key()),
        Delegate(this, &PreGameInventoryBoosterUIFlow::PlayCanvasEffects), next.count);
}

void PreGameInventoryBoosterUIFlow::OnFinished() {
    Norvex::ServiceRef<User>()->ApplyChanges();
    std::exchange(onFlowComplete, {})();
}

}
