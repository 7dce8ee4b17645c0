#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/UI/AutoRotatingPopup.h"

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// Finds the live event that a popup's configuration names, and hands it to the drivers below the popup, for parts such
// as timers. A popup without its event is not shown, and closes when that goes.
template <std::derived_from<GamePopup> TBase>
class PopupOfEvent : public TBase {
public:
    void Display() override;

    static void Describe(TypeDescription<PopupOfEvent> type) {
        type.template Base<TBase>().template Field<&PopupOfEvent::whileRunning>("whileRunning");
    }

protected:
    // At each opening, once the model is known: here popups fill themselves.
    virtual void Initialize() {}
    virtual Norvex::IEventModel *GetEventById(const std::string &id) const;

    // That of the last opening; none once it has ended.
    virtual Norvex::IEventModel *Model() const { return model.Get(); }
    virtual void SetModel(Norvex::IEventModel *newModel) { model = newModel; }

    bool Setup() override;

    const std::string &EventId() const {
        return static_cast<const EventPopupConfig &>(*Norvex::AbstractPopup::Config()).ID;
    }

private:
    void OnLateUpdate() override;
    void SetupDrivers();

    // Seen only while the event has time left: what begins something in it.
    std::vector<Ref<SceneObject>> whileRunning;

    Ref<Norvex::IEventModel> model;
};

// It also tells analytics of the event's state.
class EventPopup : public PopupOfEvent<GamePopup> {
public:
    // "not_standardized" for an event that doesn't tell.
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

// The bases of the popups of live events, by the class of their configuration, and for those with two layouts also by
// that of their views.
template <std::derived_from<EventPopupConfig> TConfig>
using BaseEventPopup = BasePopup<TConfig, EventPopup>;
template <std::derived_from<EventPopupConfig> TConfig, std::derived_from<Norvex::CanvasView> TView = Norvex::CanvasView>
using BaseAutoRotatingEventPopup = AutoRotatingPopup<TConfig, TView, PopupOfEvent<TwoLayoutPopup>>;

}
