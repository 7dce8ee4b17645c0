/*
 * Keeps one airship and a countdown in a popup of any kind. The countdown runs from the end of the
 * show animation to the end of the hide animation, and derived popups write the text in
 * UpdateQuestTimer. The airship goes when the components are unbound or another one is shown.
 */
#pragma once

#include "Game/Airships/IAirshipService.h"
#include "Game/UI/BasePopup.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The base of popups that show an airship, and a countdown that is updated every second.
template <std::derived_from<GamePopup> TBase>
class AirshipPopup : public TBase {
public:
    void UnbindComponents() override {
        ClearAirship();
        TBase::UnbindComponents();
    }
    void OnShowComplete() override {
        Norvex::SecondTicker::Follow({this, &AirshipPopup::UpdateQuestTimer});
        TBase::OnShowComplete();
    }
    void OnHideComplete() override {
        // Must name the same object and method as Follow, so that the right entry is removed.
        Norvex::SecondTicker::Leave({this, &AirshipPopup::UpdateQuestTimer});
        TBase::OnHideComplete();
    }

    static void Describe(TypeDescription<AirshipPopup> type) {
        type.template Base<TBase>().template Fields<&AirshipPopup::timerText, &AirshipPopup::airshipAttachmentPoint>();
    }

protected:
    virtual void UpdateQuestTimer() = 0;
    // Replaces the airship that was shown before.
    void ShowAirship(const std::string &key) {
        ClearAirship();
        // No callback is needed, because ClearAirship finds the copy as a child of the attachment
        // point.
        Norvex::ServiceRef<IAirshipService>()->InstantiateAirship(key, {}, *airshipAttachmentPoint);
    }

    Ref<Label> timerText;

private:
    void ClearAirship() const {
        // Destroys just the first child, so the attachment point should hold nothing but the
        // airship.
        if (airshipAttachmentPoint->ChildCount() > 0)
            Destroy(airshipAttachmentPoint->Child(0)->Host());
    }

    Ref<Hostside::Transform> airshipAttachmentPoint;
};

}
