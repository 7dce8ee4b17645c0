#pragma once

#include "Game/LiveEvents/EventPopupConfig.h"

// The popups that invite to the streak race, and say that it is over.
namespace Tarrowby {

using DadavUvoriOptInPopupConfig = PlainEventPopupConfig<CanvasViewType::DONUT_BREAK_OPT_IN_POPUP>;
using DadavUvoriEndPopupConfig = PlainEventPopupConfig<CanvasViewType::DONUT_BREAK_END_POPUP>;

using ScriptableDadavUvoriOptInPopupConfig = ScriptableEventPopupConfig<DadavUvoriOptInPopupConfig>;
using ScriptableDadavUvoriEndPopupConfig = ScriptableEventPopupConfig<DadavUvoriEndPopupConfig>;

}
