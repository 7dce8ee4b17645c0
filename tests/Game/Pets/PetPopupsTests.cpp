/*
 * Shows pet popups through the popup service and checks what happens when they are pressed, closed
 * or opened without a pet. Open hooks a counter to the config's affirmative action and returns the
 * popup once it is on screen; the tests then drive that object and ask IsOpenAfterAll whether it
 * has gone. Pets and prices come from the game's content, so the expected texts and numbers depend
 * on it.
 */
#include "BoardPowers/PowerEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/GameFixture.h"
#include "Game/Pets/AvatarView.h"
#include "Game/Pets/PetModules.h"
#include "Game/Pets/Popups/PetFtuePopups.h"
#include "Game/Player/Wallet/WendalInventory.h"

#include "Engine/UI/Tutorials/TutorialEvents.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Text/Label.h"

#include <gmock/gmock.h>

namespace Tarrowby {
namespace {

using Norvex::Services;

struct PetPopupsTest : GameTest {
    // Opens the popup, and waits until its pet has loaded.
    template <typename Config, typename... Arguments>
    Norvex::AbstractPopup &Open(const Arguments &...arguments) {
        config = std::make_shared<Config>(arguments...);
        config->affirmativeActions = {Action([this] { ++accepted; })};
        EXPECT_TRUE(Services::Popup()->DisplayImmediate(config));
        // The popup is found by the type in its config, so the config has to be made and displayed
        // first.
        Norvex::AbstractPopup &popup = *Await(CanvasViewType::Id(config->type));
        Step(10);
        return popup;
    }
    // Lets 60 frames pass before it looks, so that a popup which takes some frames to close does
    // not count as open.
    bool IsOpenAfterAll(const Norvex::AbstractPopup &popup) {
        Step(60);
        return popup.IsOpen();
    }

    const Ref<PetDefinition> fox = ContentLoader::Current().Load<PetDefinition>("pets/Fox");
    std::shared_ptr<Norvex::PopupConfig> config;
    int accepted = 0;
};

}

TEST_F(PetPopupsTest, ATreatIsPaidOnceAndWhoHasTooLittleComesToTheStore) {
    std::string wanted;
    Services::Event()->AddEventHandler<RequestStoreOpen>(
        [&](RequestStoreOpen &request) { wanted += request.EntryPoint + ToText(request.TargetReward->Quantity); });
    auto &coins = Player().GetComponent<WendalInventory>()->coins;
    const auto treat =
        ContentLoader::Current().Load<Norvex::ScriptablePurchasableItem>("economy/storeitem/PetRecharge");

    // The treat costs 80 coins, so 79 is one too few. The store is asked for the full 80, not for
    // the missing coin.
    coins.SetQuantity(79);
    Norvex::AbstractPopup &popup = Open<PetRechargePopupConfig>(fox, treat);
    popup.Affirmative();
    EXPECT_EQ(wanted, "COINS80");
    EXPECT_EQ(std::pair(coins.Quantity(), accepted), std::pair(79, 0));
    EXPECT_TRUE(popup.IsOpen());

    // 170 coins would pay for two treats, so a second payment would show: one leaves 170 - 80 =
    // 90, two would leave 10.
    coins.SetQuantity(170);
    popup.Affirmative();
    popup.Affirmative();
    EXPECT_FALSE(IsOpenAfterAll(popup));
    EXPECT_EQ(std::pair(coins.Quantity(), accepted), std::pair(90, 1));
}

TEST_F(PetPopupsTest, APetIsIntroducedUntilItIsAtWork) {
    // The map popup gets no pet through its config and greets this one, so it must be set before
    // the popup opens.
    Norvex::ServiceRef<IPetAvatarManager>()->GetModule<PetUnlockModule>()->LastUnlockedPet = fox;
    auto &hello = dynamic_cast<PetsNewPetMapFtuePopup &>(Open<PetMapFtuePopupConfig>());
    EXPECT_EQ(hello.ButtonTextElement()->Text(), "Hello, Pretzel the fox!");
    ASSERT_TRUE(hello.PetView());
    EXPECT_EQ(hello.PetView()->Avatar(), fox.Get());
    hello.Close();
    EXPECT_FALSE(IsOpenAfterAll(hello) || hello.PetView());

    int steps = 0;
    Services::Event()->AddEventHandler<Norvex::NextTutorialStep>([&] { ++steps; });
    auto &introduction = dynamic_cast<PetBoardFtuePopup &>(Open<PetBoardFtuePopupConfig>(fox));
    introduction.TweenPowerView();
    EXPECT_FALSE(IsOpenAfterAll(introduction)) << "It has no place to fly to";
    EXPECT_EQ(steps, 1);

    const Norvex::AbstractPopup &notice = Open<PetChargedFtuePopupConfig>(fox);
    Services::Event()->Dispatch<BoardPowers::PowerActivatedEvent>();
    EXPECT_FALSE(IsOpenAfterAll(notice));

    // Open would expect the popup to appear, so it is bypassed here: without a pet nothing is
    // shown and an error is logged.
    Services::Popup()->DisplayImmediate(std::make_shared<PetBoardFtuePopupConfig>());
    EXPECT_FALSE(Services::Popup()->Showing());
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("AvatarDefinition is null!")));
}

}
