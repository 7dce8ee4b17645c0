#pragma once

#include "Game/Map/Badges/BindableMapBadge.h"
#include "Game/UnlimitedBoosters/IUnlimitedBoostersBadge.h"

#include "Engine/UI/Screens/PopupWatch.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The badge of the rewards that are free for a while: how many there are, and when the first one ends. It is hidden
// until the badges' manager activates it.
class UnlimitedBoostersButton final : public BindableMapBadge,
                                      public IUnlimitedBoostersBadge,
                                      public IPointerClickHandler,
                                      public IPointerDownHandler,
                                      public IPointerUpHandler {
public:
    bool IsDisabled() const override;
    bool HasActiveBoosters() const override;

    void Bind() override;
    void Unbind() override;

    void Activate() override;
    void Deactivate() override { Host()->SetActive(false); }

    void OnPointerDown(PointerEvent &) override;
    void OnPointerUp(PointerEvent &) override { GetTransform()->SetLocalScale(defaultScale); }
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<UnlimitedBoostersButton> type);

protected:
    void OnCreated() override;

private:
    void OnTimeAdded();
    void UpdateBadge();
    void OnPopupGone();

    Ref<Label> timerText;
    Ref<Label> countText;

    Vector3 defaultScale;
    // Whether there were active boosters when the badges' manager was last told.
    bool hasActiveBoosters = false;
    Norvex::PopupWatch popup;
};

}
