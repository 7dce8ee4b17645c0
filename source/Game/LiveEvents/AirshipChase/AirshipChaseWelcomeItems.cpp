/*
 * Adapts two welcome screen entries, the list item and the featured event, to the airship race.
 * Both take their banner from the race's assets and choose their texts by run type, since a night
 * race rewards any win and a day race the first. They differ in where the race comes from: the
 * item casts its own model, while the featured event asks the model manager at Setup and keeps the
 * result. Without a race, the texts of the base classes remain.
 */
#include "Game/LiveEvents/AirshipChase/AirshipChaseAssets.h"
#include "Game/LiveEvents/AirshipChase/IAirshipChasePVPModel.h"
#include "Game/Welcome/WelcomeEventItem.h"
#include "Game/Welcome/WelcomeFeaturedEvent.h"

#include "Engine/LiveEvents/IPVPModelManager.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// The caller picks the sprite by passing a getter of AirshipChaseAssets. If the image, the race or
// its assets are missing, the image keeps the sprite it has.
static void ShowRaceSprite(const Ref<Image> &image, const IAirshipChasePVPModel *race,
                           Sprite *(AirshipChaseAssets::*which)() const) {
    const auto *assets = race ? race->GetComponent<AirshipChaseAssets>() : nullptr;
    if (image && assets)
        image->SetSprite((assets->*which)());
}

// Any run type other than Night gets the first-win text.
static std::string ByRunType(const IAirshipChasePVPModel &race, const std::string &anyWinKey,
                             const std::string &firstWinKey) {
    return Services::Translation()->Translate(race.RunType() == AirshipChaseRunType::Night ? anyWinKey : firstWinKey);
}

class AirshipChaseWelcomeEventItem final : public WelcomeEventItem {
    using Self = AirshipChaseWelcomeEventItem;

public:
    void Setup(IComponentHolder &newModel) override {
        WelcomeEventItem::Setup(newModel);
        ShowRaceSprite(bannerImage, Race(), &AirshipChaseAssets::LoadedWelcomeBannerBackgroundSprite);
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<WelcomeEventItem>().Fields<&Self::titleAnyWinKey, &Self::titleFirstWinKey>();
    }

private:
    const IAirshipChasePVPModel *Race() const { return ModelAs<IAirshipChasePVPModel>(); }
    void BindTitleText() override {
        // The base fills in its own title first, which stays if the model is not an airship race.
        WelcomeEventItem::BindTitleText();
        if (Race())
            ShowText(eventTitle, ByRunType(*Race(), titleAnyWinKey, titleFirstWinKey));
    }
    void UpdateTimerOnSecond() override {
        // The race's own remaining time, in milliseconds, replaces the base timer.
        if (Race())
            ShowText(eventTimer, TimeFormat::MillisecondsToStdHumanReadableWithEnded(Race()->TimeLeft()));
        else
            WelcomeEventItem::UpdateTimerOnSecond();
    }

    std::string titleAnyWinKey;
    std::string titleFirstWinKey;
};
DESCRIBED_TYPE(AirshipChaseWelcomeEventItem, "Tarrowby.AirshipChaseWelcomeEventItem")

class AirshipChaseWelcomeFeaturedEvent final : public WelcomeFeaturedEvent {
    using Self = AirshipChaseWelcomeFeaturedEvent;

public:
    void Setup(WelcomeFeaturedItemLayout &layout) override {
        WelcomeFeaturedEvent::Setup(layout);
        const ServiceRef<IPVPModelManager> races;
        // Null if there is no manager or no such race, which the sprite and text code below both
        // accept. With several races the first one is shown.
        race = races ? races->GetFirst<IAirshipChasePVPModel>() : nullptr;
        ShowRaceSprite(eventImage, race.Get(), &AirshipChaseAssets::LoadedWelcomeBannerCarouselBackgroundSprite);
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<WelcomeFeaturedEvent>()
            .Fields<&Self::titleAnyWinKey, &Self::titleFirstWinKey, &Self::descriptionAnyWinKey,
                    &Self::descriptionFirstWinKey>();
    }

private:
    void BindDescriptionText() override {
        // The base text is a fallback here, not a first step: with a race the base is not called,
        // and a missing title or description label is simply skipped.
        if (!race)
            return WelcomeFeaturedEvent::BindDescriptionText();
        if (eventTitle)
            eventTitle->SetText(ByRunType(*race, titleAnyWinKey, titleFirstWinKey));
        if (eventDescription)
            eventDescription->SetText(ByRunType(*race, descriptionAnyWinKey, descriptionFirstWinKey));
    }

    std::string titleAnyWinKey;
    std::string titleFirstWinKey;
    std::string descriptionAnyWinKey;
    std::string descriptionFirstWinKey;

    Ref<IAirshipChasePVPModel> race;
};
DESCRIBED_TYPE(AirshipChaseWelcomeFeaturedEvent, "Tarrowby.AirshipChaseWelcomeFeaturedEvent")

}
