/*
 * Provides its asset before a level only while a piggy bank is active and a win of the next level
 * would add coins to it.
 */
#include "Game/EventKit/Components/EventBindableObjectComponent.h"
#include "Game/LiveEvents/MarzipanPiggy/PiggyBankQuestModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Says before a level that a win fills the bank.
class PiggyBankWinObjectComponent final : public EventBindableObjectComponent {
public:
    static void Describe(TypeDescription<PiggyBankWinObjectComponent> type) {
        type.Base<EventBindableObjectComponent>();
    }

private:
    bool ShouldProvideAssetForManager(const ModelBindableObjectManager &) const override {
        // Null if no such bank is active, and then the asset isn't provided.
        const auto *const bank = ActiveModel<PiggyBankQuestModel>();
        return bank && bank->MayNextLevelAddCoins();
    }
};
DESCRIBED_TYPE(PiggyBankWinObjectComponent, "Tarrowby.PiggyBankWinObjectComponent")

}
