/*
 * Shows a chest on a level's button, counts down its time and removes it once the level is reached
 * or the time is up. Initialize must come first: it sets the model, level and tier that the other
 * methods read, and starts the ticks and the event handler. Both ways of ending, hiding and
 * disposal, go through StopListening. Hiding may also ask the map to rebuild its icons.
 */
#include "Game/Events/MapEvents.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntGEMModel.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Views/View.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Drawing/SpriteMask.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// A chest that the player gets for winning a level. It lies on the level's button, with the time left.
class TreasureHuntBox final : public View, public IMapProgressView {
public:
    void Initialize(int32_t levelNumber, IComponentHolder &model) override {
        handlers.Add<IslandFlowComplete>(this, &TreasureHuntBox::OnIslandFlowComplete);
        // The cast gives null for a null holder or another kind of model, and the box is then
        // switched off before anything reads the model.
        treasureHuntModel = dynamic_cast<TreasureHuntGEMModel *>(&model);
        if (!treasureHuntModel) {
            LogDebug("TreasureHunt Model null : ");
            return Host()->SetActive(false);
        }
        // An exception from the model or the loading is logged and costs only this box, which is
        // switched off instead of staying half set up.
        try {
            Host()->SetActive(true);
            level = levelNumber;
            tier = treasureHuntModel->TierForLevel(level);
            if (timerText) {
                SecondTicker::Follow({this, &TreasureHuntBox::OnSecond});
                // Called at once, so that the label isn't blank or stale until the first tick.
                // This call can already hide the box.
                OnSecond();
            }
            LoadSprite();
        } catch (const std::exception &) {
            CaughtExceptionLogger::Error<TreasureHuntBox>();
            Host()->SetActive(false);
        }
    }

    // Shows the particles until the map has come to rest, if this is the level after the current one.
    void PlayProgressionEffects() override {
        // With a current level of 11, only the box on level 12 plays the effect.
        if (!treasureHuntModel || treasureHuntModel->GetCurrentLevel() + 1 != level || !particles)
            return;
        particles->Host()->SetActive(true);
        particles->SetEnabled(true);
    }

    void Dispose() override {
        // A box can be disposed of without being hidden first, and the ticker and the event bus
        // would then still hold its handlers.
        StopListening();
        View::Dispose();
    }

    static void Describe(TypeDescription<TreasureHuntBox> type) {
        using Self = TreasureHuntBox;
        type.Base<View>().Fields<&Self::box, &Self::timerText, &Self::particles, &Self::spriteMask>();
    }

protected:
    // Refreshes the map last, since that destroys this box and places new ones.
    void DoHide() override {
        const bool mustRefresh = treasureHuntModel && !treasureHuntModel->ShowAllIcons();
        // Comes before the refresh is dispatched, so that no tick or event reaches the box while
        // the map replaces it.
        StopListening();
        View::DoHide();
        if (mustRefresh)
            Services::Event()->Dispatch<MapProgressionRefresh>();
    }

private:
    static void LogDebug(const std::string &message) { Services::GetLogger<TreasureHuntBox>().Debug(message); }

    void LoadSprite() {
        const WeakReference sprite = treasureHuntModel->GetMapSpriteByTier(tier, true);
        // Without a picture nothing is loaded, and the renderer keeps the state it had.
        if (sprite.IsEmpty())
            return LogDebug("TreasureHuntGemModel.MapSprite(tier) is null. Tier: " + ToText(tier));
        Services::Asset()->Load<Sprite>(sprite)->WithValue({this, [this](const Ref<Sprite> &loaded) {
                                                                // The mask is optional and gets the same sprite as
                                                                // the box, so that both have the same outline. The
                                                                // box itself must be assigned.
                                                                if (spriteMask)
                                                                    spriteMask->SetSprite(loaded.Get());
                                                                box->SetSprite(loaded.Get());
                                                                box->SetEnabled(true);
                                                            }});
    }

    // Updates the countdown. Hides the box when the time is over, even if the very second of its end was missed.
    void OnSecond() {
        if (!treasureHuntModel)
            return;
        const int64_t timeLeft = treasureHuntModel->GetTimeLeftInGoalWindow();
        // Running out of time isn't enough to hide the box: as long as the model still allows it
        // for this level, it stays and the label goes on being updated.
        if (timeLeft <= 0 && !treasureHuntModel->CanShowForLevel(level, true))
            Hide();
        else if (timerText && timerText->Host()->IsActiveInHierarchy())
            timerText->SetText(TimeFormat::SecondsToHumanReadable(timeLeft, TimePrecision::Days));
    }

    void OnIslandFlowComplete() {
        // There are two reasons to hide: the player now stands on this level, or the effect from
        // PlayProgressionEffects is showing and the map flow that it waited for is complete.
        const bool isReached = treasureHuntModel && treasureHuntModel->GetUserLevel() == level;
        if (isReached || (particles && particles->Host()->IsActiveInHierarchy()))
            Hide();
    }

    void StopListening() {
        // Has to name the same object and method as the Follow call in Initialize, or the ticks
        // would go on. It also runs when there was no label and so nothing was followed.
        SecondTicker::Leave({this, &TreasureHuntBox::OnSecond});
        handlers.Remove();
    }

    Ref<SpriteRenderer> box;
    Ref<Label> timerText;
    Ref<ParticleSystem> particles;
    Ref<SpriteMask> spriteMask;

    Ref<TreasureHuntGEMModel> treasureHuntModel;
    int32_t tier = 0;
    int32_t level = 0;
    BusHandlers handlers;
};
DESCRIBED_TYPE(TreasureHuntBox, "Tarrowby.TreasureHuntBox")

}
