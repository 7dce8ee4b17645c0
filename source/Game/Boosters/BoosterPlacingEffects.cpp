/*
 * Puts boosters on the board as a level starts, while an effect plays on the canvas. Each subclass
 * decides which boosters it brings and when; Place then sends them as AddBoosterToBoard events,
 * whose two callbacks connect the board with the flight and with the effect's own bookkeeping.
 * BeginFlight counts a booster as under way until its callback runs. Uses are recorded apart from
 * the placing, through the player's inventory, by the effects for streaks and unlimited boosters.
 */
#include "Game/Boosters/BoosterPlacingEffects.h"

#include "Game/Boosters/PlusXMovesEffect.h"
#include "Game/Configuration/PreLevelPopupConfig.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/MoveEvents.h"
#include "Game/LiveEvents/SyrupSurf/ISurfStreakQuestModel.h"
#include "Game/LiveEvents/WinStreak/IWinStreakManager.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/TimedModifier.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

// Needs the User service and its Inventory. Callers test the result for null before they use it.
static IBooster *PlayersBooster(std::string_view name) {
    return Norvex::ServiceRef<User>()->GetComponent<Inventory>()->Boosters()[name];
}

// The returned action has to run exactly once. Two flights raise the count from 0 to 2, and their
// two actions bring it back to 0; a lost action would leave it at 1.
Action BoosterPlacingEffect::BeginFlight() {
    ++numAnims;
    return Action(this, [this] { --numAnims; });
}

void BoosterPlacingEffect::Place(const std::string &boosterName, const std::string &boosterConst,
                                 const Action &onComplete, std::string_view flightStyle) {
    AddBoosterToBoard event;
    event.BoosterName = boosterName;
    event.BoosterConst = boosterConst;
    // Runs when the board is about to morph a block, and holds the command until resume is called,
    // whereas OnComplete waits for the whole turn. The style is copied into a string because the
    // callback outlives the view passed in. Without a tweener the block changes without a flight.
    event.OnReplaceBlock = [tweener = boardBoosterTweener,
                            style = std::string(flightStyle)](MatchGame::MorphBlock &command,
                                                              MatchGame::BoardController &board, const Action &resume) {
        if (tweener)
            tweener->Play(command, board, resume, style);
        else
            resume();
    };
    event.OnComplete = onComplete;
    Services::Event()->Dispatch(event);
}

// --- Wins in a row ---

void WinStreakPreGameEffect::OnCreated() {
    if (const Norvex::ServiceRef<IWinStreakManager> streak; streak)
        winStreakBoosters = streak->GetCurrentTierBoosters();
}

void WinStreakPreGameEffect::RecordUse(std::string_view boosterName) {
    if (IBooster *booster = PlayersBooster(boosterName))
        booster->CreateTrackableBooster("Win Streak", 1, false, true).Use(false, true);
}

void WinStreakPreGameEffect::AddBoardBoosters() {
    for (const std::string &name : winStreakBoosters) {
        // A booster that is refused here is neither recorded nor placed.
        if (!GoesOnBoard(name))
            continue;
        RecordUse(name);
        Place(name, name, BeginFlight());
    }
}

void SugarStreakPreGameEffect::OnCreated() {
    WinStreakPreGameEffect::OnCreated();
    const Norvex::ServiceRef<IWinStreakManager> streak;
    const int32_t tier = streak ? streak->GetCurrentTier() : 0;
    // Tiers count from 1 and sprites from 0: tier 1 shows the first sprite. With three sprites,
    // tier 4 leaves the mascot as it is, and so does tier 0, which also stands for a missing
    // service.
    if (superMascot && tier >= 1 && tier <= std::ssize(zededAprites))
        superMascot->SetSprite(zededAprites[tier - 1].Get());
}

void SugarStreakPreGameEffect::AddMove() {
    // Static, so that the callback below can use it without a capture after this method has
    // returned.
    static constexpr std::string_view movesBooster = "PlusTwoMovesBooster";
    if (std::ranges::count(winStreakBoosters, movesBooster) == 0)
        return;
    // The use is recorded and the move added only when the flight ends. The flight is counted from
    // the start, since BeginFlight runs as the callback is built.
    gameMoveTweener->Play(gameMoveTweener->GetTransform()->Position(), [endFlight = BeginFlight()] {
        RecordUse(movesBooster);
        endFlight();
        AddMoves event;
        event.Value = 1;
        event.Context = AddMovesContext::PreGame;
        Services::Event()->Dispatch(event);
    });
}

bool SurfStreakPreGameEffect::GoesOnBoard(std::string_view boosterName) const {
    // Narrows the base rule by one name, so AddBoardBoosters passes over that booster.
    return WinStreakPreGameEffect::GoesOnBoard(boosterName) && boosterName != "PlusFiveMovesBooster";
}

Routine SurfStreakPreGameEffect::Play(Action onEffectComplete, int32_t) {
    const Norvex::ServiceRef<Norvex::IEventModelManager> events;
    const auto *streak = events ? events->GetFirstEventByType<ISurfStreakQuestModel>() : nullptr;
    // When the slider is skipped, the clip is stopped and the boosters are placed from here, with
    // short waits around it. Otherwise, or if there is no such quest, this method only starts the
    // clip. Both ways finish in PlayToEnd.
    if (streak && streak->SkipSlider()) {
        GetOrAddComponent<ClipPlayer>()->Stop();
        co_await WaitForSeconds(0.1f);
        AddBoardBoosters();
        co_await WaitForSeconds(0.2f);
    } else
        GetOrAddComponent<ClipPlayer>()->Play();
    co_await PlayToEnd(onEffectComplete);
}

// --- Unlimited boosters ---

void TimedBoostersPreGameEffect::OnCreated() {
    hasShow = !Services::Config()->Get<SmallFeatureConfig>()->disableHourGlassAnimation;
    // With the animation switched off, the boosters are placed right here at creation, before Play
    // is called.
    if (hasShow)
        return;
    GetOrAddComponent<ClipPlayer>()->SetEnabled(false);
    if (hourGlass)
        hourGlass->SetEnabled(false);
    AddTimedBoosters();
}

void TimedBoostersPreGameEffect::AddTimedBoosters() {
    // A limit of 1 gives the usual effect, 2 or more the one for multiple uses. The empty id
    // passed below makes CreateEffect choose its usual prototype.
    const bool isMultiUse = Services::Config()->Get<PreLevelPopupConfig>()->MaxBoosterUsesPerAttempt >= 2;
    for (const std::string &name : Boosters::PreGameBoosters()) {
        IBooster *booster = PlayersBooster(name);
        // Passes over boosters that the inventory lacks, those whose timed modifier doesn't count
        // for a new level, and those that PlusXMovesEffect has a type for. The null test must come
        // first, as the next one dereferences the booster.
        if (!booster || !DefaultTimedModifier::CountsForNewLevel(*booster) || PlusXMovesEffect::TypeFor(name))
            continue;
        booster->CreateTrackableBooster(std::string(Boosters::PREGAME_BOOSTERS), 0, true, false).Use(false, false);
        const auto mapped = std::ranges::find(boosterNameToConstList, name, &BoosterNameToConstMap::name);
        // A name without an entry in the list serves as its own constant. The mapping changes only
        // BoosterConst; the controller still finds the input by the name.
        Place(name, mapped == boosterNameToConstList.end() ? name : mapped->toConst, BeginFlight(),
              isMultiUse ? BoardBoosterTweener::BOARD_BOOSTER_EFFECT_MULTI_USE_BOOSTERS : "");
    }
}

Routine TimedBoostersPreGameEffect::Play(Action onEffectComplete, int32_t loopTimes) {
    // Relies on OnCreated having set hasShow. The number of loops matters only for the show.
    return hasShow ? CanvasEffect::Play(onEffectComplete, loopTimes) : PlayToEnd(onEffectComplete);
}

// --- Dropping one booster ---

Routine SrcDropCanvasEffect::Play(Action onEffectComplete, int32_t) {
    Place(pregameBoosterType, pregameBoosterType, BeginFlight());
    PowerUpEvent event;
    event.ItemID = "SRC_rainbow";
    event.ItemQuantity = 1;
    Services::Event()->Dispatch(event);
    // Checks once a frame, so the next effect can't begin before this one has finished its
    // processing. The callback then comes before the delayed Destroy, which lets this object
    // linger while the next effect plays.
    while (!ProcessingComplete())
        co_await NextFrame();
    co_await WaitForSeconds(timeTillNextCanvasEffect);
    onEffectComplete();
    Destroy(Host(), timeTillDestroy);
}

// --- Descriptions ---

void BoosterPlacingEffect::Describe(TypeDescription<BoosterPlacingEffect> type) {
    type.Base<CanvasEffect>().Abstract().Fields<&BoosterPlacingEffect::boardBoosterTweener>();
}
void WinStreakPreGameEffect::Describe(TypeDescription<WinStreakPreGameEffect> type) {
    type.Base<BoosterPlacingEffect>()
        .Abstract()
        .Fields<&WinStreakPreGameEffect::gameMoveTweener>()
        .Methods<&WinStreakPreGameEffect::AddBoardBoosters>();
}
void SugarStreakPreGameEffect::Describe(TypeDescription<SugarStreakPreGameEffect> type) {
    type.Base<WinStreakPreGameEffect>()
        .Fields<&SugarStreakPreGameEffect::zededAprites, &SugarStreakPreGameEffect::superMascot>()
        .Methods<&SugarStreakPreGameEffect::AddMove>();
}
void SurfStreakPreGameEffect::Describe(TypeDescription<SurfStreakPreGameEffect> type) {
    type.Base<WinStreakPreGameEffect>();
}
void TimedBoostersPreGameEffect::BoosterNameToConstMap::Describe(TypeDescription<BoosterNameToConstMap> type) {
    type.Fields<&BoosterNameToConstMap::name, &BoosterNameToConstMap::toConst>();
}
void TimedBoostersPreGameEffect::Describe(TypeDescription<TimedBoostersPreGameEffect> type) {
    type.Base<BoosterPlacingEffect>()
        .Fields<&TimedBoostersPreGameEffect::hourGlass, &TimedBoostersPreGameEffect::boosterNameToConstList>()
        .Methods<&TimedBoostersPreGameEffect::AddTimedBoosters>();
}
void SrcDropCanvasEffect::Describe(TypeDescription<SrcDropCanvasEffect> type) {
    type.Base<BoosterPlacingEffect>()
        .Fields<&SrcDropCanvasEffect::pregameBoosterType, &SrcDropCanvasEffect::timeTillNextCanvasEffect,
                &SrcDropCanvasEffect::timeTillDestroy>();
}
// Only the four concrete effects are listed; the two base classes are described as abstract.
DESCRIBED_TYPE(SugarStreakPreGameEffect, "Tarrowby.SugarStreakPreGameEffect")
DESCRIBED_TYPE(SurfStreakPreGameEffect, "Tarrowby.SurfStreakPreGameEffect")
DESCRIBED_TYPE(TimedBoostersPreGameEffect, "Tarrowby.TimedBoostersPreGameEffect")
DESCRIBED_TYPE(SrcDropCanvasEffect, "Tarrowby.SrcDropCanvasEffect")

}
