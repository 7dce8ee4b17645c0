#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/UI/AutoRotatingPopup.h"

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// The base of popups for a live event. It finds the event that the popup's configuration names, and hands it to the
// component drivers below the popup, for parts such as timers. Without its event the popup isn't shown, and it closes
// when the event goes.
template <std::derived_from<GamePopup> TBase>
class PopupOfEvent : public TBase {
public:
    void Display() override;

    static void Describe(TypeDescription<PopupOfEvent> type) {
        type.template Base<TBase>().template Field<&PopupOfEvent::whileRunning>("whileRunning");
    }

protected:
    // Called at each opening, once the model is known. Popups fill themselves here.
    virtual void Initialize() {}
    virtual Norvex::IEventModel *GetEventById(const std::string &id) const;

    // The model of the event for which the popup was last opened; null once the event has ended.
    virtual Norvex::IEventModel *Model() const { return model.Get(); }
    virtual void SetModel(Norvex::IEventModel *newModel) { model = newModel; }

    bool Setup() override;

    const std::string &EventId() const {
        return static_cast<const EventPopupConfig &>(*Norvex::AbstractPopup::Config()).ID;
    }

private:
    void OnLateUpdate() override;
    void SetupDrivers();

    // Objects with which the player begins something in the event. They are only visible while the event has time left.
    std::vector<Ref<SceneObject>> whileRunning;

    Ref<Norvex::IEventModel> model;
};

// The popup of a live event. Also tells analytics of the event's state.
class EventPopup : public PopupOfEvent<GamePopup> {
public:
    // "not_standardized" for an event without a player-facing state.
    std::string GetPlayerFacingState() const;

    static void Describe(TypeDescription<EventPopup> type);

protected:
    void DispatchPopupDisplayedEvent() override;
    void OnButtonClickedForTracking(Button &button) override;
    void DispatchAndroidBackButtonEvent() override;

private:
    template <typename Event>
    void Tell(Event event) const;
};

// The bases of popups for live events. TConfig is the class of their configuration. TView, for popups with two layouts,
// is the class of their views.
template <std::derived_from<EventPopupConfig> TConfig>
using BaseEventPopup = BasePopup<TConfig, EventPopup>;
template <std::derived_from<EventPopupConfig> TConfig, std::derived_from<Norvex::CanvasView> TView = Norvex::CanvasView>
using BaseAutoRotatingEventPopup = AutoRotatingPopup<TConfig, TView, PopupOfEvent<TwoLayoutPopup>>;

}
