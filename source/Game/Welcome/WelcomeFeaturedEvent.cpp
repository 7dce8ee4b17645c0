/*
 * Shows the banner of an event or achievement and begins its popup flow on a tap. Setup looks for
 * a model if none was given, and Bind fills the banner from the layout. The quest variant also
 * keeps a list of registered components, hands the quest to those that take one in Setup, and
 * binds them together with the banner.
 */
#include "Game/Welcome/WelcomeFeaturedEvent.h"

#include "Game/Achievements/IAchievementModel.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/EventKit/Flow/IEventUIFlows.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

// --- Banners of events ---

static IComponentHolder *FindModel(const ModelKind &kind) {
    // Events win over achievements: if three events match, the first is taken and the achievements
    // aren't asked. The result is null if neither has a match.
    if (const std::vector<IEventModel *> events = FindEventsOfType(kind); !events.empty())
        return events.front();
    const ServiceRef<IAchievementModelManager> achievements;
    return achievements ? achievements->GetFirstByTypeName(kind.name) : nullptr;
}

void WelcomeFeaturedEvent::Setup(WelcomeFeaturedItemLayout &layout) {
    const auto &eventLayout = RequireLayout<WelcomeFeaturedEventItemLayout>(layout);
    RestoreLook({backgroundImage.Get(), eventImage.Get()}, {eventTitle.Get(), eventDescription.Get()});
    WelcomeFeaturedItem::Setup(layout);
    // A model given through SetEventModel is kept; the search only fills a gap.
    if (!EventModel())
        eventModel = FindModel(eventLayout.eventModelType);
}

void WelcomeFeaturedEvent::Bind() {
    if (!EventLayout())
        return;
    BindBackgroundImage();
    BindForegroundImage();
    BindTitleText();
    BindDescriptionText();
}

void WelcomeFeaturedEvent::BindBackgroundImage() {
    // An empty key leaves the image as it is, instead of asking for a sprite without a name.
    if (!EventLayout()->backgroundImage.empty())
        ShowSpriteOrNothing(backgroundImage, EventLayout()->backgroundImage);
}
void WelcomeFeaturedEvent::BindForegroundImage() {
    if (!EventLayout()->foregroundImage.empty())
        ShowSpriteOrNothing(eventImage, EventLayout()->foregroundImage);
}
void WelcomeFeaturedEvent::BindTitleText() { LabelTextUtility::SetKey(eventTitle, EventLayout()->titleTextKey); }
void WelcomeFeaturedEvent::BindDescriptionText() {
    LabelTextUtility::SetKey(eventDescription, EventLayout()->descriptionTextKey);
}

void WelcomeFeaturedEvent::CloseCurrentPopup() const {
    if (AbstractPopup *popup = Services::Popup()->CurrentPopup())
        popup->Close();
}

void WelcomeFeaturedEvent::OnPointerClick(PointerEvent &) {
    IUIFlow *flow = eventModel.GetComponent<IDefaultPopupFlow>();
    // Without a flow the tap does nothing, and the welcome screen stays open.
    if (!flow)
        return;
    // Has to come before Begin: it closes whatever popup is current, which afterwards could be the
    // flow's own.
    CloseCurrentPopup();
    flow->Begin({});
}

// --- Banners with parts of quests ---

WelcomeFeaturedEventQuestComponentBinder::~WelcomeFeaturedEventQuestComponentBinder() = default;

void WelcomeFeaturedEventQuestComponentBinder::Setup(WelcomeFeaturedItemLayout &layout) {
    WelcomeFeaturedEvent::Setup(layout);
    // Asked for after the base's Setup, which may have only just found the model.
    IBaseQuestModel *const quest = QuestForComponents();
    for (size_t i = 0; quest && i < components.size(); ++i) {
        // Components that don't take a quest are passed over here, but still bound.
        if (const auto part = dynamic_cast<BindableModelComponent<IBaseQuestModel *> *>(components[i]))
            part->Setup(quest);
    }
}

void WelcomeFeaturedEventQuestComponentBinder::Bind() {
    // The components are bound whether or not there is a layout; only the base's part depends on
    // one.
    BindComponents();
    WelcomeFeaturedEvent::Bind();
}

void WelcomeFeaturedEventQuestComponentBinder::BindComponents() {
    // Counts by index, because a component that registers another during the loop could make an
    // iterator into the vector invalid.
    for (size_t i = 0; i < components.size(); ++i)
        components[i]->Bind();
}

void WelcomeFeaturedEventQuestComponentBinder::UnbindComponents() {
    for (size_t i = 0; i < components.size(); ++i)
        components[i]->Unbind();
}

void WelcomeFeaturedEventQuestComponentBinder::RegisterComponentToBind(IBindableComponent &component) {
    // A second registration is ignored, so a component isn't bound twice in one pass. The list
    // holds plain pointers and owns nothing, so a component must unregister before it is
    // destroyed.
    if (std::ranges::count(components, &component) == 0)
        components.push_back(&component);
}

void WelcomeFeaturedEvent::Describe(TypeDescription<WelcomeFeaturedEvent> type) {
    type.Base<WelcomeFeaturedItem>()
        .Fields<&WelcomeFeaturedEvent::eventTitle, &WelcomeFeaturedEvent::eventDescription,
                &WelcomeFeaturedEvent::backgroundImage, &WelcomeFeaturedEvent::eventImage>();
}
void WelcomeFeaturedEventQuestComponentBinder::Describe(
    TypeDescription<WelcomeFeaturedEventQuestComponentBinder> type) {
    type.Base<WelcomeFeaturedEvent>();
}
DESCRIBED_TYPE(WelcomeFeaturedEvent, "Tarrowby.WelcomeFeaturedEvent")
DESCRIBED_TYPE(WelcomeFeaturedEventQuestComponentBinder, "Tarrowby.WelcomeFeaturedEventQuestComponentBinder")

}
