/*
 * Ties three bingo popups to their canvas views; the info popup also carries the model it shows.
 */
#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/LiveEvents/Bingo/IBingoModels.h"

namespace Tarrowby {

using BingoV2MainPopupConfig = PlainEventPopupConfig<CanvasViewType::BINGO_V2_MAIN_POPUP>;
using BingoV2StartPopupConfig = PlainEventPopupConfig<CanvasViewType::BINGO_V2_START_POPUP>;

struct BingoV2InfoPopupConfig : Norvex::PopupConfig {
    BingoV2InfoPopupConfig() { type = CanvasViewType::BINGO_V2_INFO_POPUP; }
    bool Valid() const override { return bool(Model); }
    /* Releases the model, after which Valid returns false until a new one is set. */
    void Cleanup() override { Model = nullptr; }
    static void Describe(TypeDescription<BingoV2InfoPopupConfig> type);

    Ref<IBingoV2GemModel> Model;
};

}
