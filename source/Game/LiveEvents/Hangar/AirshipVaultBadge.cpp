/*
 * Puts the airship for sale on a map badge, with a countdown that refreshes every second. OnStart
 * looks up the event, Initialize asks the airship service for an instance, and UpdateProgress
 * starts the ticks that lead to UpdateTimer. The badge takes its key, time and low-time state from
 * the vault helper; the event model only serves as the badge's Model(). Deactivate and OnDestroyed
 * both go through Clear, which stops the ticks and destroys the airship.
 */
#include "Game/Airships/IAirshipService.h"
#include "Game/LiveEvents/Hangar/IAirshipVaultGemModel.h"
#include "Game/LiveEvents/Hangar/IAirshipVaultHelper.h"
#include "Game/Map/Badges/AbstractBadge.h"
#include "Game/Map/Badges/StandardBadgeView.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/EndedText.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Shows the airship that is for sale for a while, and the time left.
class AirshipVaultBadge final : public AbstractModelBadge {
public:
    static constexpr std::string_view END_KEY = "Badge_end";

    IComponentHolder *Model() const override { return eventModel.Get(); }
    void Deactivate() override;

    static void Describe(TypeDescription<AirshipVaultBadge> type);

protected:
    void OnStart() override;
    void Initialize() override;
    void UpdateProgress() override;
    void OnDestroyed() override;

private:
    void UpdateTimer();
    void Clear();

    Ref<StandardBadgeView> view;
    Ref<Hostside::Transform> airshipAttachmentPoint;
    // The banner's colours.
    Color progressBottomContainerColor, progressBottomContainerColorOnLowTime;

    Ref<IAirshipVaultGemModel> eventModel;
    Ref<SceneObject> airship;
};

void AirshipVaultBadge::OnStart() {
    const ServiceRef<IEventModelManager> events;
    // Model() returns this field, so it is set before the base class starts. An event of another
    // type gives null here, because the cast fails.
    eventModel = events ? dynamic_cast<IAirshipVaultGemModel *>(events->GetEventById(id)) : nullptr;
    AbstractModelBadge::OnStart();
}

void AirshipVaultBadge::Initialize() {
    AbstractModelBadge::Initialize();
    const ServiceRef<IAirshipService> airships;
    // The key is empty without a sale, and then no airship is requested.
    const std::string key = ServiceRef<IAirshipVaultHelper>()->AirshipKey();
    if (airships && !key.empty())
        airships->InstantiateAirship(
            key, {this, [this](const std::string &, SceneObject &instance) { airship = &instance; }},
            *airshipAttachmentPoint);
}

void AirshipVaultBadge::UpdateProgress() {
    // Follows before the first update, because UpdateTimer may leave again at once if the sale is
    // already over. The direct call fills in the text without waiting for the next tick.
    SecondTicker::Follow({this, &AirshipVaultBadge::UpdateTimer});
    UpdateTimer();
}

void AirshipVaultBadge::UpdateTimer() {
    const ServiceRef<IAirshipVaultHelper> vault;
    const int64_t seconds = vault->TimeLeft();
    // Nothing changes any more after the end, so the ticks stop, but the lines below still run
    // once more to show the end text.
    if (seconds < 1)
        SecondTicker::Leave({this, &AirshipVaultBadge::UpdateTimer});
    // HasEnded gets milliseconds, so 90 seconds are passed as 90000, while the readable text is
    // made from the seconds.
    view->SetBottomContainerText(TimeFormat::HasEnded(seconds * 1000)
                                     ? EndedText(END_KEY)
                                     : TimeFormat::SecondsToStandardizedHumanReadable(seconds));
    view->SetBottomContainerImageTint(vault->IsOnLowTime() ? progressBottomContainerColorOnLowTime
                                                           : progressBottomContainerColor);
}

// Must leave the same method that UpdateProgress follows. Both Deactivate and OnDestroyed call
// this, so it can run twice for one badge.
void AirshipVaultBadge::Clear() {
    SecondTicker::Leave({this, &AirshipVaultBadge::UpdateTimer});
    Destroy(airship.Get());
}

void AirshipVaultBadge::Deactivate() {
    AbstractModelBadge::Deactivate();
    Clear();
}

void AirshipVaultBadge::OnDestroyed() {
    Clear();
    AbstractModelBadge::OnDestroyed();
}

void AirshipVaultBadge::Describe(TypeDescription<AirshipVaultBadge> type) {
    using Self = AirshipVaultBadge;
    // The event model and the airship are not listed, since OnStart and Initialize fill them at
    // run time.
    type.Base<AbstractModelBadge>()
        .Fields<&Self::view, &Self::airshipAttachmentPoint, &Self::progressBottomContainerColor,
                &Self::progressBottomContainerColorOnLowTime>();
}
DESCRIBED_TYPE(AirshipVaultBadge, "Tarrowby.AirshipVaultBadge")

}
