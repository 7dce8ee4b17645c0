#pragma once

#include "Game/UI/BasePopup.h"
#include "Game/UI/PopupConfigs.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

using UnlimitedLivesEventPopupConfig = PlainPopupConfig<CanvasViewType::EVENT_UNLIMITED_LIVES_STARTED>;

// Announces some time without loss of hearts. The time left that it shows isn't updated.
class UnlimitedLivesEventPopup final : public BasePopup<UnlimitedLivesEventPopupConfig> {
public:
    // In seconds; 0 without the event.
    static int64_t TimeLeft();

    static void Describe(TypeDescription<UnlimitedLivesEventPopup> type);

protected:
    bool Setup() override;

private:
    Ref<Label> timerText;
    Ref<Label> mainText;
};

}
