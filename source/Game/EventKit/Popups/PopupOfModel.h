#pragma once

#include "Game/EventKit/Popups/EventPopup.h"

#include "Engine/Services/SecondTicker.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The base of popups that belong to one class of event: with any other they don't open.
template <std::derived_from<Norvex::IEventModel> TModel, std::derived_from<EventPopupConfig> TConfig>
class EventPopupOf : public BaseEventPopup<TConfig> {
    using Base = BaseEventPopup<TConfig>;

public:
    static void Describe(TypeDescription<EventPopupOf> type) { type.template Base<Base>(); }

protected:
    Norvex::IEventModel *GetEventById(const std::string &id) const override {
        return dynamic_cast<TModel *>(Base::GetEventById(id));
    }
    // Null once the event has gone.
    TModel *EventModel() const { return dynamic_cast<TModel *>(this->Model()); }
};

// A popup that also counts the event's time down, from StartTimer on until it has closed.
template <std::derived_from<Norvex::IEventModel> TModel, std::derived_from<EventPopupConfig> TConfig>
class PopupOfModel : public EventPopupOf<TModel, TConfig> {
    using Base = EventPopupOf<TModel, TConfig>;

public:
    void OnHideComplete() override {
        StopTimer();
        Base::OnHideComplete();
    }

    static void Describe(TypeDescription<PopupOfModel> type) {
        type.template Base<Base>()
            .template Field<&PopupOfModel::timerText>("timerText")
            .template Field<&PopupOfModel::timerBacking>("timerBacking");
    }

protected:
    void StartTimer() {
        Norvex::SecondTicker::Follow({this, &PopupOfModel::ShowTime});
        ShowTime();
    }
    void ShowTime() {
        const TModel *const event = this->EventModel();
        if (event && timerText)
            timerText->SetText(event->TimerText());
        if (event && timerBacking)
            timerBacking->SetColor(event->TimerColor());
    }

private:
    void StopTimer() { Norvex::SecondTicker::Leave({this, &PopupOfModel::ShowTime}); }

    Ref<Label> timerText;
    Ref<Image> timerBacking;
};

}
