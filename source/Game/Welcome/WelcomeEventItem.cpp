/*
 * Fills the tiles of the welcome screen from their model and turns taps on them into UI flows.
 * Setup stores the model, and Bind reads its WelcomeScreenEventConfig to fill the labels and
 * images. Sprites arrive through a callback, which checks that the tile still shows the same
 * model. A tap goes through Dispatch, which blocks input, begins the flow and closes the popup
 * that was open before. Tiles with a countdown also follow the second ticker, from Bind until
 * Unbind or until there is nothing left to count.
 */
#include "Game/Welcome/WelcomeEventItem.h"

#include "Game/EventKit/Flow/EventInfoUIFlows.h"
#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/Events/LaunchEvents.h"
#include "Game/UI/Sprites/ISpriteService.h"
#include "Game/UI/Text/LabelTextUtility.h"
#include "Game/Welcome/WelcomeScreenEventConfig.h"
#include "Game/Welcome/WelcomeScreenPopup.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/EndedText.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/TimeLeft.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// --- All tiles ---

void AbstractModelWelcomeItem::OnCreated() {
    TypedWelcomeItem::OnCreated();
    // The images and the banner's text stay hidden until Bind or a finished sprite load switches
    // them on, so an unfilled template isn't seen.
    DisableUIElements();
}

void AbstractModelWelcomeItem::DisableUIElements() {
    for (const Ref<Image> &image : {eventImage, backgroundImage, bannerImage})
        Switch(image, false);
    Switch(bannerText, false);
}

void AbstractModelWelcomeItem::Setup(IComponentHolder &newModel) {
    RestoreLook({backgroundImage.Get(), bannerImage.Get(), eventImage.Get()}, {eventTitle.Get(), bannerText.Get()});
    model = &newModel;
}

const WelcomeScreenEventConfig *AbstractModelWelcomeItem::LayoutData() const {
    return model.GetComponent<WelcomeScreenEventConfig>();
}

void AbstractModelWelcomeItem::Bind() {
    // BindTitleText and BindBackgroundSprite use LayoutData without a check of their own, so this
    // check has to come before them.
    if (!LayoutData())
        return;
    Switch(bannerImage, true);
    Switch(bannerText, true);
    BindTitleText();
    BindDescriptionText();
    BindBackgroundSprite();
    // Calls the version without a key, which does nothing in this class; a subclass can override
    // it to choose a key and pass that to the other version.
    BindEventSprite();
    Switch(eventTimer, true);
}

void AbstractModelWelcomeItem::BindTitleText() { ShowText(eventTitle, LayoutData()->GetTranslatedTitle()); }

void AbstractModelWelcomeItem::BindBackgroundSprite() {
    ShowSprite(backgroundImage, LayoutData()->eventBackgroundImageKey);
}

void AbstractModelWelcomeItem::BindEventSprite(const std::string &imageKey) { ShowSprite(eventImage, imageKey); }

void AbstractModelWelcomeItem::ShowSprite(const Ref<Image> &image, const std::string &key) {
    const ServiceRef<ISpriteService> sprites;
    const auto load = image && sprites ? sprites->TryLoadSprite(key, false) : nullptr;
    // With no sprite service or no load to wait for, the image is switched on with the sprite it
    // already has.
    if (!load)
        return Switch(image, true);
    const auto show = [this, image, shown = model](const Ref<Sprite> &sprite) {
        // The tile may show another event by now.
        if (!image || model.Get() != shown.Get())
            return;
        // A load that ends without a sprite leaves the old one in place, and the image is still
        // switched on.
        if (sprite)
            image->SetSprite(sprite.Get());
        Switch(image, true);
    };
    load->WithValue({this, show});
}

void AbstractModelWelcomeItem::ShowText(const Ref<Label> &label, std::string_view text) {
    if (label)
        label->SetText(text);
}

std::string AbstractModelWelcomeItem::LevelsToGo(int32_t levels) {
    const auto texts = Services::Translation();
    // One level has its own text without a number; other values, 0 and 5 alike, are passed to the
    // text for several levels.
    return levels == 1 ? texts->Translate("all_1_level_to_go") : texts->Translate("all_x_levels_to_go", levels);
}

// --- Taps ---

bool AbstractModelWelcomeItem::IsInputBlocked() {
    return Services::Blockade()->IsBlocked(int(GameSpecificBlockadeType::WelcomePopupInput));
}

IUIFlow *AbstractModelWelcomeItem::GetNextPopUpFlow() const { return model.GetComponent<IDefaultPopupFlow>(); }

void AbstractModelWelcomeItem::CloseCurrentPopUpOnPointerClick() {
    if (AbstractPopup *popup = Services::Popup()->CurrentPopup())
        popup->Close();
}

void AbstractModelWelcomeItem::OnPointerClick(PointerEvent &) {
    if (!IsInputBlocked())
        Dispatch(GetNextPopUpFlow());
}

void AbstractModelWelcomeItem::OnInfoClick() {
    IUIFlow *info = model.GetComponent<DefaultEventStandaloneInfoUIFlow>();
    // With an explanation but blocked input, nothing happens. Without one, the tap goes to
    // OnPointerClick, which checks the block itself.
    if (info && !IsInputBlocked())
        return Dispatch(info);
    PointerEvent tap;
    if (!info)
        OnPointerClick(tap);
}

void AbstractModelWelcomeItem::Dispatch(IUIFlow *flow) {
    // Remembers the welcome screen, since the flow may open a popup at once, and CurrentPopup would return that.
    const Ref<AbstractPopup> welcomeScreen = Services::Popup()->CurrentPopup();
    // Comes before Begin, because a flow may run its callback at once, and FreeInput has to follow
    // BlockInput.
    WelcomeScreenPopup::BlockInput();
    Services::Event()->Dispatch<StartWelcomeScreenUIFlow>();
    if (flow)
        flow->Begin([] {
            Services::Event()->Dispatch<CompleteWelcomeScreenUIFlow>();
            WelcomeScreenPopup::FreeInput();
        });
    if (welcomeScreen)
        welcomeScreen->Close();
}

void AbstractModelWelcomeItem::Describe(TypeDescription<AbstractModelWelcomeItem> type) {
    type.Base<WelcomeItem>()
        .Fields<&AbstractModelWelcomeItem::eventTitle, &AbstractModelWelcomeItem::eventTimer,
                &AbstractModelWelcomeItem::bannerText, &AbstractModelWelcomeItem::backgroundImage,
                &AbstractModelWelcomeItem::bannerImage, &AbstractModelWelcomeItem::eventImage>()
        .Methods<&AbstractModelWelcomeItem::OnInfoClick>();
}
DESCRIBED_TYPE(AbstractModelWelcomeItem, "Tarrowby.AbstractModelWelcomeItem")

// --- Tiles that count down ---

void WelcomeEventItem::Setup(IComponentHolder &newModel) {
    AbstractModelWelcomeItem::Setup(newModel);
    isInitialized = true;
}

void WelcomeEventItem::Bind() {
    AbstractModelWelcomeItem::Bind();
    // Needed although the base does it too: the base returns early without a layout, and an
    // earlier event without an end may have switched the timer off.
    Switch(eventTimer, true);
    // Following starts before the first update, since that update may end it again for an event
    // that is over or has no end. In the reverse order such a tile would go on ticking.
    FollowSeconds(true);
    UpdateTimerOnSecond();
}

void WelcomeEventItem::Unbind() {
    FollowSeconds(false);
    Switch(bannerImage, false);
    Switch(bannerText, false);
}

void WelcomeEventItem::FollowSeconds(bool follows) {
    SecondTicker::Follow({this, &WelcomeEventItem::UpdateTimerOnSecond}, follows);
}

void WelcomeEventItem::UpdateTimerOnSecond() {
    const IEventModel *event = EventModel();
    if (!event)
        return;
    // A quest without an end has more time left than a clock can show.
    const int64_t left = std::min(event->TimeLeft(), millisecondsWithoutEnd);
    ShowTimeLeft(left, TimeFormat::MillisecondsToTimeLeftString(left));
}

void WelcomeEventItem::ShowTimeLeft(int64_t milliseconds, const std::string &text) {
    // Zero and negative times count as over, while a single millisecond still shows the time text.
    if (milliseconds < 1)
        return ShowExpired();
    // UpdateTimerOnSecond cuts longer times down to exactly this value, so a test for equality is
    // enough.
    if (milliseconds == millisecondsWithoutEnd) {
        Switch(eventTimer, false);
        return FollowSeconds(false);
    }
    ShowText(eventTimer, text);
}

void WelcomeEventItem::ShowExpired() {
    ShowText(eventTimer, EndedText(TimeFormatTranslation::EXPIRED_TRANSLATION_KEY));
    FollowSeconds(false);
}

bool WelcomeEventItem::CheckForDuplicates(const ISceneObjectDefinition<std::string> &definition) const {
    const Transform *parent = ContentRoot()->GetTransform()->Parent();
    if (!disallowDuplicates || !parent)
        return false;
    // Looks for another tile under the same parent whose layout has the definition's type. The
    // tile itself is left out by its host, and tiles without a layout don't count.
    return std::ranges::any_of(parent->GetComponentsInChildren<WelcomeEventItem>(), [&](const WelcomeEventItem *item) {
        return item->Host() != Host() && item->LayoutData() && item->LayoutData()->tileType == definition.Type();
    });
}

void WelcomeEventItem::Describe(TypeDescription<WelcomeEventItem> type) {
    type.Base<AbstractModelWelcomeItem>().Fields<&WelcomeEventItem::disallowDuplicates>();
}
void WelcomeAchievementItem::Describe(TypeDescription<WelcomeAchievementItem> type) {
    type.Base<AbstractModelWelcomeItem>();
}
DESCRIBED_TYPE(WelcomeEventItem, "Tarrowby.WelcomeEventItem")
DESCRIBED_TYPE(WelcomeAchievementItem, "Tarrowby.WelcomeAchievementItem")

}
