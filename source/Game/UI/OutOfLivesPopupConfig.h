#pragma once

#include "Game/UI/PopupConfigs.h"

namespace Tarrowby {

class IStoreContext;

// Offers hearts to a player who has none. The code that opens the popup may set other text keys.
struct OutOfLivesPopupConfig : Norvex::PopupConfig, IPopupConfigWithContext {
    OutOfLivesPopupConfig() { type = CanvasViewType::OUT_OF_LIFE; }

    std::shared_ptr<Norvex::IContext> Context() const override { return context; }
    void SetContext(std::shared_ptr<Norvex::IContext> value) override { context = std::move(value); }
    // Null unless the popup is opened on the way to the store.
    IStoreContext *StoreContext() const;
    // The names of the popup's buttons, in the order that the live configuration sets.
    std::vector<std::string> oolButtonsOrder() const;

    static void Describe(TypeDescription<OutOfLivesPopupConfig> type);

    std::string TITLE_KEY = "outoflives_title";
    // This text has a placeholder for the price.
    std::string REFILL_ALL_KEY = "refill_all";
    std::string WATCH_AD_KEY = "exclusive_ad_booster_button";
    std::string NEXT_LIFE_IN_KEY = "OOL_timeTillLife";

private:
    std::shared_ptr<Norvex::IContext> context;
};

}
