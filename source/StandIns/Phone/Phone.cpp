/*
 * Passes a test's triggers on to the engine, and answers the game's calls about its icon, a review
 * and a reset. The plugins write what they are told into one set of notes for the process, which
 * Phone::Told hands out by reference, so a change made through it is seen by all later readers.
 */
#include "StandIns/Phone/Phone.h"

#include "Engine/Native/AdMediation.h"
#include "Engine/Native/ISoftResetPlugin.h"
#include "Engine/Native/IconSwapper.h"
#include "Engine/Native/NativeReviewRequest.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Device/SystemMemory.h"
#include "Hostside/Scene/Stage.h"
#include "StandIns/Phone/SlowAnswers.h"

namespace StandIns {

void Phone::RunLowOnMemory() { SystemMemory::Current().AnnounceLowMemory(); }

void Phone::DisplayInterstitial() { Norvex::AdMediation::Current().AnnounceInterstitial(); }

static constinit ProcessWide<Phone::Notes> phoneNotes;

Phone::Notes &Phone::Told() { return phoneNotes.Get(); }

class IconSwapperPlugin final : public Norvex::IIconSwapperPlugin {
public:
    // Empty until the first swapIcon.
    std::string getEnabledIcon() override { return Phone::Told().icon; }
    void swapIcon(const std::string &name) override { Phone::Told().icon = name; }

    static void Describe(TypeDescription<IconSwapperPlugin> type) { type.Interface<IIconSwapperPlugin>(); }
};
DESCRIBED_TYPE(IconSwapperPlugin, Norvex::IIconSwapperPlugin::ClassName)

// Acts like a phone whose owner has rated the app before: nothing is seen.
class ReviewPlugin final : public Norvex::IReviewPlugin {
public:
    void PerformInAppReview(std::shared_ptr<Norvex::IReviewListener> listener) override {
        // Counted when the game asks, not when it is answered, so a request whose answer is still
        // delayed is already in the notes.
        ++Phone::Told().reviewRequests;
        SlowAnswers::Send("review", [listener] { listener->OnReviewFlowComplete(true, ""); });
    }

    static void Describe(TypeDescription<ReviewPlugin> type) { type.Interface<IReviewPlugin>(); }
};
DESCRIBED_TYPE(ReviewPlugin, Norvex::IReviewPlugin::ClassName)

class SoftResetPlugin final : public Norvex::ISoftResetPlugin {
public:
    // Only a scene is loaded, so process-wide state such as the notes outlasts the reset.
    void performReset() override { Stage::Current().LoadScene("SoftReset"); }

    static void Describe(TypeDescription<SoftResetPlugin> type) { type.Interface<ISoftResetPlugin>(); }
};
DESCRIBED_TYPE(SoftResetPlugin, Norvex::ISoftResetPlugin::ClassName)

}
