/*
 * Plays the part of an advert library: it takes the game's calls to load and show adverts and
 * reports through AdMediation what became of them. A load marks the ad unit as ready after a
 * delay; showing it takes the mark away and puts a view on the screen, which counts down and sends
 * the remaining events up to `Hidden`. The plug-in and the view share the HouseAdverts state,
 * whose `answers` decide whether a call succeeds, fails, is reported twice or stays silent.
 */
#include "StandIns/Phone/HouseAdverts.h"

#include "Engine/Native/AdMediation.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Foundation/Uri.h"
#include "Hostside/Animation/VideoPlayer.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Scene/Template.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"
#include "StandIns/Phone/PhoneSheet.h"
#include "StandIns/Phone/SlowAnswers.h"

#include <cmath>
#include <map>

namespace StandIns {

using Norvex::AdCallback;
using Norvex::AdInfo;
using Norvex::AdMediation;
using enum Norvex::AdCallback::Kind;

static constinit ProcessWide<HouseAdverts> theHouseAdverts;

HouseAdverts &HouseAdverts::Current() { return theHouseAdverts.Get(); }

static HouseAdverts::Answer AnswerTo(std::string_view call) {
    const auto &answers = HouseAdverts::Current().answers;
    const auto found = answers.find(call);
    return found == answers.end() ? HouseAdverts::Answer::Right : found->second;
}

// The advert events all pass through here, so this is where verbose logging catches them. The
// result of the initialization goes straight to AdMediation and isn't logged.
static void TellGame(const AdCallback &callback) {
    if (HouseAdverts::Current().isVerbose)
        Norvex::Services::GetLogger<Norvex::IAdMediationPlugin>().Info("{0} {1}: {2}", callback.adUnit, callback.Name(),
                                                                       callback.Details());
    AdMediation::Current().Announce(callback);
}

// Tells the game of the event: twice if AnswerTo(call) is `Twice`, otherwise once.
static void TellGame(std::string_view call, const AdCallback &callback) {
    TellGame(callback);
    if (AnswerTo(call) == HouseAdverts::Answer::Twice)
        TellGame(callback);
}

// The show calls pass the game's `customData` as the placement. Load events leave it empty, since
// a placement is first given when an advert is shown.
static AdInfo HouseAdvertInfo(const std::string &adUnit, bool isRewarded, const std::string &placement = {}) {
    AdInfo info;
    info.AdUnitIdentifier = adUnit;
    info.AdFormat = isRewarded ? AdInfo::REWARDED : AdInfo::INTERSTITIAL;
    info.NetworkName = "House";
    info.NetworkPlacement = placement;
    info.Placement = placement;
    info.CreativeIdentifier = "oven";
    info.Revenue = 0.01;
    return info;
}

// Doesn't consult `answers`, so the game hears of the failure once even if "load" is set to
// `Twice`. An advert that is already loaded for the ad unit stays ready.
void HouseAdverts::FailToLoad(const std::string &adUnit) {
    TellGame({.kind = LoadFailed, .adUnit = adUnit, .error = "No advert was found"});
}

class HouseAdvertView final : public Component {
public:
    // `info` has to be set before ShowTime(), which chooses its wording by the advert's format.
    void Begin(const AdInfo &advert) {
        info = advert;
        Host()->SetName("HouseAdvert");
        film->SetAddress(Uri::FromFile(Folders::Content() / "phone" / "house-advert.film").AbsoluteUri());
        film->Play();
        ShowTime();
    }

    static void Describe(TypeDescription<HouseAdvertView> type) {
        type.Base<Component>()
            .Field<&HouseAdvertView::film>("film")
            .Field<&HouseAdvertView::countdown>("countdown")
            .Method<&HouseAdvertView::OnTapped>("OnTapped")
            .Method<&HouseAdvertView::End>("End");
    }

private:
    bool IsRewarded() const { return info.AdFormat == AdInfo::REWARDED; }

    void OnUpdate() override {
        if (isOver)
            return;
        // Returns before the reward is considered, so leaving with Escape earns nothing, even in
        // the frame in which the film would have ended.
        if (Input::Take(KeyCode::Escape))
            return End();
        // Unscaled time keeps the countdown running if the game has slowed or stopped its own
        // clock.
        time += FrameTime::UnscaledDelta();
        ShowTime();
        if (time < HouseAdverts::Length)
            return;
        // The reward is sent before End() sends `Hidden`, but under the separate heading
        // "rewards".
        if (IsRewarded())
            Tell(ReceivedReward);
        End();
    }
    void ShowTime() const {
        // Rounds up, so the countdown starts at 5 and shows 1 during the last second. OnUpdate
        // calls this before it checks for the end, so at a time of 5.01 the rounded rest is 0, and
        // the lower limit keeps the label at 1.
        const int left = std::max(1, int(std::ceil(HouseAdverts::Length - time)));
        countdown->SetText(Format(IsRewarded() ? "Your reward in {0}" : "The game goes on in {0}", left));
    }

    // A tap reports a click and leaves the advert open, so several taps report several clicks.
    void OnTapped() {
        if (!isOver)
            Tell(Clicked);
    }
    // Reached from OnUpdate and, by its described name, from the template. The exchange lets the
    // first call through and stops later ones, so `Hidden` isn't sent again for the same advert.
    void End() {
        if (std::exchange(isOver, true))
            return;
        Host()->SetActive(false);
        Destroy(Host());
        // Gives back the focus that the plug-in's Begin() took away, before the game is told that
        // the advert is gone.
        Stage::Current().SetFocused(true);
        Tell(Hidden);
    }
    void Tell(AdCallback::Kind kind) const {
        // Holds copies of everything the game will be told, because the view may be destroyed
        // before the answer is delivered. The reward fields are filled in for every kind of event.
        const AdCallback callback{
            .kind = kind, .adUnit = info.AdUnitIdentifier, .info = info, .rewardLabel = "bun", .rewardAmount = 1};
        SlowAnswers::Send(kind == ReceivedReward ? "rewards" : "adverts", [callback] { TellGame("show", callback); });
    }

    Ref<VideoPlayer> film;
    Ref<Label> countdown;
    AdInfo info;
    float time = 0;
    bool isOver = false;
};
DESCRIBED_TYPE(HouseAdvertView, "StandIns.HouseAdvertView")

class HouseAdvertsPlugin final : public Norvex::IAdMediationPlugin, public Target {
public:
    void setDoNotSell(bool doesNotSell) override { HouseAdverts::Current().doNotSell = doesNotSell; }
    void setUserId(const std::string &userId) override { HouseAdverts::Current().userId = userId; }
    void setExtraParameter(const std::string &key, const std::string &value) override {
        HouseAdverts::Current().parameters[key] = value;
    }
    // Nothing to do: all events come on the main thread.
    void setInvokeEventsOnMainThread(bool) override {}

    // Forgets the loaded adverts, even if no answer follows. `Failure` still produces an answer,
    // with `IsSuccessfullyInitialized` false, and `Twice` has no effect here because the result is
    // announced once.
    void initializeSdk() override {
        ready.clear();
        if (AnswerTo("initialize") == HouseAdverts::Answer::Missing)
            return;
        Norvex::AdSdkConfiguration configuration;
        configuration.IsSuccessfullyInitialized = AnswerTo("initialize") != HouseAdverts::Answer::Failure;
        configuration.CountryCode = Device::Region();
        SlowAnswers::SendLater("adverts",
                               {this, [configuration] { AdMediation::Current().AnnounceSdk(configuration); }});
    }

    bool isInterstitialReady(const std::string &adUnit) override { return ready.contains(adUnit); }
    bool isRewardedAdReady(const std::string &adUnit) override { return ready.contains(adUnit); }
    void loadInterstitial(const std::string &adUnit) override { Load(adUnit, false); }
    void loadRewardedAd(const std::string &adUnit) override { Load(adUnit, true); }
    void showInterstitial(const std::string &adUnit, const std::string &, const std::string &customData) override {
        Show(HouseAdvertInfo(adUnit, false, customData));
    }
    void showRewardedAd(const std::string &adUnit, const std::string &, const std::string &customData) override {
        Show(HouseAdvertInfo(adUnit, true, customData));
    }

    void setVerboseLogging(bool isVerbose) override { HouseAdverts::Current().isVerbose = isVerbose; }
    void setCreativeDebuggerEnabled(bool isEnabled) override {
        HouseAdverts::Current().hasCreativeDebugger = isEnabled;
    }
    void showMediationDebugger() override {
        const HouseAdverts &told = HouseAdverts::Current();
        std::string text =
            Format("User: {0}\nMay sell data: {1}\nLoaded ad units: {2}", told.userId, !told.doNotSell, ready.size());
        for (const auto &[adUnit, number] : ready)
            text += "\n" + adUnit;
        PhoneSheet::Show({"MediationDebugger", "Mediation debugger", text, {"Close"}}, {});
    }
    void showCreativeDebugger() override {
        const HouseAdverts &told = HouseAdverts::Current();
        PhoneSheet::Show({"CreativeDebugger",
                          "Creative debugger",
                          told.hasCreativeDebugger ? "Shown so far:\n" + Join("\n", told.shown) : "It isn't enabled.",
                          {"Close"}},
                         {});
    }

    static void Describe(TypeDescription<HouseAdvertsPlugin> type) { type.Interface<IAdMediationPlugin>(); }

private:
    // The answers are looked up at two moments: `Missing` when the game calls, `Failure` when the
    // delay is over. A change to `Failure` during the half second therefore still takes effect,
    // while a change to `Missing` comes too late.
    void Load(const std::string &adUnit, bool isRewarded) {
        const auto onLoaded = [this, adUnit, isRewarded] {
            if (AnswerTo("load") == HouseAdverts::Answer::Failure)
                return HouseAdverts::FailToLoad(adUnit);
            // The count runs across all ad units and never repeats a number while the plug-in
            // lives, short of overflow. Loading a unit again overwrites its number, which cuts off
            // the replacement timer of the earlier load.
            ready[adUnit] = ++loads;
            TellGame("load", {.kind = Loaded, .adUnit = adUnit, .info = HouseAdvertInfo(adUnit, isRewarded)});
            ReplaceInTime(HouseAdvertInfo(adUnit, isRewarded), loads);
        };
        if (AnswerTo("load") != HouseAdverts::Answer::Missing)
            Norvex::Services::Async()->AfterDelay(
                HouseAdverts::LoadingTime,
                {this, [this, onLoaded] { SlowAnswers::Send("adverts", {this, onLoaded}); }});
    }

    // Starts the shelf life of one particular load. If load 1 is shown and load 2 brings a new
    // advert for the same unit, the timer of load 1 finds the number 2 and stops, so the new
    // advert keeps its full 3600 seconds.
    void ReplaceInTime(const AdInfo &info, int32_t load) {
        Norvex::Services::Async()->AfterDelay(
            HouseAdverts::ShelfLife,
            {this, [this, info, load] {
                 const auto stale = ready.find(info.AdUnitIdentifier);
                 if (stale == ready.end() || stale->second != load)
                     return;
                 TellGame({.kind = ExpiredAdReloaded, .adUnit = info.AdUnitIdentifier, .info = info});
                 // The entry in `ready` keeps its number, so the same number is passed on. The
                 // replacement repeats after every shelf life until the advert is shown, loaded
                 // anew or cleared by an initialization.
                 ReplaceInTime(info, load);
             }});
    }

    void Show(const AdInfo &info) {
        HouseAdverts::Current().shown.push_back(info.Placement);
        // The advert is used up whatever the answer will be, so after a failed or silent show the
        // unit isn't ready until it is loaded again.
        ready.erase(info.AdUnitIdentifier);
        const HouseAdverts::Answer answer = AnswerTo("show");
        if (answer == HouseAdverts::Answer::Missing)
            return;
        // Waits for the next frame, so that the game's call to show has returned before it hears
        // of the failure.
        if (answer == HouseAdverts::Answer::Failure)
            return void(Norvex::Services::Async()->OnNextFrame({this, [info] { TellOfFailure(info); }}));
        SlowAnswers::Send("adverts", {this, [info] { Begin(info); }});
    }
    // Runs when SlowAnswers delivers, so the events below need no further delay. The stage loses
    // its focus before the view begins and gets it back in HouseAdvertView::End().
    static void Begin(const AdInfo &info) {
        const auto model = ContentLoader::Current().Load<Template>("phone/HouseAdvert");
        auto *view = Instantiate(Require(model, "phone/HouseAdvert").Root())->GetComponent<HouseAdvertView>();
        Stage::Current().SetFocused(false);
        view->Begin(info);
        // With `Twice`, each event is repeated at once, before the next kind: the game hears
        // Displayed, Displayed, RevenuePaid, RevenuePaid.
        for (const AdCallback::Kind kind : {AdReviewCreativeIdGenerated, Displayed, RevenuePaid})
            TellGame("show", {.kind = kind, .adUnit = info.AdUnitIdentifier, .info = info});
    }

    static void TellOfFailure(const AdInfo &info) {
        TellGame(
            "show",
            {.kind = DisplayFailed, .adUnit = info.AdUnitIdentifier, .info = info, .error = "The advert is broken"});
    }

    // For each ad unit that has an advert, the number of the load that brought it.
    std::map<std::string, int32_t> ready;
    // The number of the latest load. It starts at 0 and is raised before use, so the first advert
    // gets 1.
    int32_t loads = 0;
};
DESCRIBED_TYPE(HouseAdvertsPlugin, Norvex::IAdMediationPlugin::ClassName)

}
