/*
 * Fills in three overlays of the prize shop's popup: the question whether to buy a prize, the
 * handing over of free tickets, and the ticket counts for a first and a second try. Each Bind
 * looks up the quest model anew and copes with there being none, so no screen keeps a pointer to
 * it between calls. Prices and ticket counts come from that model, while the popup in 'parent'
 * knows the selected prize and closes the overlays. The buying screen only chooses what is
 * visible; the free ticket screen also grants tickets and marks the tutorial as completed.
 */
#include "Game/LiveEvents/VillageFair/PrizeShopParts.h"
#include "Game/LiveEvents/VillageFair/PrizeShopPopup.h"
#include "Game/Player/User.h"

#include "Engine/UI/Screens/CanvasView.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

// The screens that lie over the shelf of the prize shop.
namespace Tarrowby {

using namespace Norvex;

// Translates the key with the current translation service at each call, and hands on the arguments
// for the translated text to use, such as a number of tickets.
template <typename... Arguments>
static void Write(const Ref<Label> &label, const std::string &key, const Arguments &...arguments) {
    label->SetText(Services::Translation()->Translate(key, arguments...));
}

// Shows what a prize holds, and asks whether the player wants it.
class PrizeShopBuyPrizeScreen final : public AbstractBindableComponent {
public:
    // The first group is for prizes of one reward, the second for two, and so on.
    struct PrizeGroup {
        // The position in prizeGroups decides which prizes a group serves, so the order of the
        // groups matters.
        Ref<CanvasView> groupView;
        Ref<CanvasView> starsEffectView;
        Ref<PrizeShopTicket> ticket;
        static void Describe(TypeDescription<PrizeGroup> type) {
            type.Fields<&PrizeGroup::groupView, &PrizeGroup::starsEffectView, &PrizeGroup::ticket>();
        }
    };

    // The popup's SelectedPrizeIndex must be set before this runs. Without a shop, or with an
    // index past the last prize, nothing is changed. Example: a prize of two rewards costs 30 and
    // the player has 25 tickets. Then prizeGroups[1] is shown without its stars, with 30 on its
    // ticket, and the play button takes the place of yes and no.
    void Bind() override {
        const auto *const shop = PrizeShopQuestModel::Find();
        if (!shop || parent->SelectedPrizeIndex >= shop->GetPrizeCount())
            return;
        const PrizeShopQuestModel::PrizeInfo &prize = shop->GetPrizeInfo(parent->SelectedPrizeIndex);
        const size_t count = prize.RewardInfo.Rewards().size();
        const bool isEnough = shop->TicketQuantity() >= prize.Price;
        // Goes through all groups, since the one for the prize bound earlier may have to be
        // hidden. If a prize has more rewards than there are groups, no group is shown.
        for (size_t i = 0; i < prizeGroups.size(); ++i) {
            if (count != i + 1) {
                prizeGroups[i].groupView->HideView();
                continue;
            }
            prizeGroups[i].groupView->ShowView();
            if (isEnough)
                prizeGroups[i].starsEffectView->ShowView();
            else
                prizeGroups[i].starsEffectView->HideView();
            prizeGroups[i].ticket->SetAmount(prize.Price);
        }
        notEnoughTicketsBar->SetActive(!isEnough);
        playButton->SetActive(!isEnough);
        yesButton->SetActive(isEnough);
        noButton->SetActive(isEnough);
        // One reward and a bundle have different descriptions. The return skips the texts below,
        // which are for a player who lacks tickets.
        if (isEnough)
            return Write(descriptionText, count == 1 ? descriptionTextKey : bundleTextKey);
        Write(notEnoughText, notEnoughTextKey);
        Write(descriptionText, notEnoughInfoTextKey);
        Write(playText, playTextKey);
    }
    // Hides every group instead of asking the model which one was shown, so this also works when
    // the event is gone or Bind has returned early.
    void Unbind() override {
        for (const PrizeGroup &group : prizeGroups) {
            group.groupView->HideView();
            group.starsEffectView->HideView();
        }
    }
    // Leaves the shop altogether: the overlay goes first, then the popup under it.
    void OnPlayButtonClicked() const {
        parent->HideCurrentOverlayView();
        parent->Close();
    }

    static void Describe(TypeDescription<PrizeShopBuyPrizeScreen> type) {
        using Self = PrizeShopBuyPrizeScreen;
        type.Base<AbstractBindableComponent>()
            .Fields<&Self::parent, &Self::descriptionTextKey, &Self::notEnoughTextKey, &Self::notEnoughInfoTextKey,
                    &Self::bundleTextKey, &Self::playTextKey, &Self::descriptionText, &Self::notEnoughText,
                    &Self::playText, &Self::notEnoughTicketsBar, &Self::yesButton, &Self::noButton, &Self::playButton,
                    &Self::prizeGroups>()
            .Methods<&Self::OnPlayButtonClicked>();
    }

private:
    Ref<PrizeShopPopup> parent;
    std::string descriptionTextKey, notEnoughTextKey, notEnoughInfoTextKey, bundleTextKey, playTextKey;
    Ref<Label> descriptionText, notEnoughText, playText;
    Ref<SceneObject> notEnoughTicketsBar, yesButton, noButton, playButton;
    std::vector<PrizeGroup> prizeGroups;
};
DESCRIBED_TYPE(PrizeShopBuyPrizeScreen::PrizeGroup, "Tarrowby.PrizeShopBuyPrizeScreen.PrizeGroup")
DESCRIBED_TYPE(PrizeShopBuyPrizeScreen, "Tarrowby.PrizeShopBuyPrizeScreen")

// The shopkeeper hands over the free tickets. At the first visit he begins by introducing himself. The player owns the
// tickets as soon as this is shown.
class PrizeShopFreeTicketScreen final : public AbstractBindableComponent {
public:
    // The key of the player's tutorial record, both for reading and for marking. With another
    // value, players who have already met the shopkeeper would get the introduction again.
    static constexpr std::string_view PRIZE_SHOP_TUTORIAL_NAME = "prizeShopTutorial";

    void Bind() override {
        auto *const shop = PrizeShopQuestModel::Find();
        if (!shop)
            return;
        // Set only once a shop is found, so that Unbind undoes nothing that Bind has not done.
        isBound = true;
        shopkeeper->Host()->SetActive(true);
        // Must be read before the grant, which depends on it, and is kept for the texts and for
        // the first click.
        isFtue = !ServiceRef<User>()->Tutorials().HasCompleted(std::string(PRIZE_SHOP_TUTORIAL_NAME));
        shop->GrantFreeTickets(isFtue);
        Write(buttonText, isFtue ? continueTextKey : claimTextKey);
        if (isFtue) {
            Write(descriptionText, introTextKey);
        } else {
            // A returning player sees the amount at once. At a first visit the amount and the
            // animation wait until the introduction has been clicked away.
            Write(descriptionText, ticketClaimTextKey, shop->RecurringFreeTickets());
            ticketAnimation->PlayShowTicketAnimation();
        }
        // Needed when the screen is shown again, because the claiming click turns the button off.
        button->SetInteractable(true);
    }
    void Unbind() override {
        // Clears the flag while testing it, so a second Unbind in a row does nothing.
        if (!std::exchange(isBound, false))
            return;
        shopkeeper->Host()->SetActive(false);
        ticketAnimation->Stop();
        parent->UpdateTickets(false);
    }

    // At a first visit the button works in two steps: the first click leads from the introduction
    // to the ticket amount, the second claims. For a returning player isFtue is already false, so
    // the first click claims.
    void OnButtonClicked() {
        if (std::exchange(isFtue, false)) {
            const auto *const shop = PrizeShopQuestModel::Find();
            Write(buttonText, claimTextKey);
            Write(descriptionText, ticketClaimTextKey, shop ? shop->InitialFreeTickets() : 0);
            // Marked here and not in Bind: if the screen closes before this click, the
            // introduction is still due next time.
            ServiceRef<User>()->Tutorials().MarkCompleted(std::string(PRIZE_SHOP_TUTORIAL_NAME));
            shopkeeper->SetTrigger("Ticket");
            return ticketAnimation->PlayShowTicketAnimation();
        }
        // Keeps a second click from starting the claiming animation again while the first is
        // running.
        button->SetInteractable(false);
        parent->UpdateTickets(true);
        // The animation gets the popup's HideCurrentOverlayView as a callback, so this method does
        // not hide the overlay itself.
        ticketAnimation->PlayGetTicketAnimation({parent.Get(), &PrizeShopPopup::HideCurrentOverlayView},
                                                getTicketFadeTime);
    }

    // Lists the fields that this class reads but never assigns. isBound and isFtue are left out
    // because they belong to one showing of the screen.
    static void Describe(TypeDescription<PrizeShopFreeTicketScreen> type) {
        using Self = PrizeShopFreeTicketScreen;
        type.Base<AbstractBindableComponent>()
            .Fields<&Self::parent, &Self::descriptionText, &Self::ticketClaimTextKey, &Self::shopkeeper, &Self::button,
                    &Self::buttonText, &Self::continueTextKey, &Self::claimTextKey, &Self::introTextKey,
                    &Self::ticketAnimation, &Self::getTicketFadeTime>()
            .Methods<&Self::OnButtonClicked>();
    }

private:
    Ref<PrizeShopPopup> parent;
    Ref<Label> descriptionText;
    std::string ticketClaimTextKey;
    Ref<Animator> shopkeeper;
    Ref<Button> button;
    Ref<Label> buttonText;
    std::string continueTextKey, claimTextKey, introTextKey;
    Ref<PrizeShopTicketAnimation> ticketAnimation;
    // In seconds.
    float getTicketFadeTime = 0.15f;

    bool isBound = false;
    // True from Bind at a first visit until the first click.
    bool isFtue = false;
};
DESCRIBED_TYPE(PrizeShopFreeTicketScreen, "Tarrowby.PrizeShopFreeTicketScreen")

// Explains how many tickets a win brings.
class PrizeShopInfoScreen final : public AbstractBindableComponent {
public:
    void Bind() override {
        const auto *const shop = PrizeShopQuestModel::Find();
        // Attempts count from 1. Without a shop both texts show 0.
        firstTryText->SetText(ToText(shop ? shop->GetNumTicketsForAttempt(1) : 0));
        secondTryText->SetText(ToText(shop ? shop->GetNumTicketsForAttempt(2) : 0));
    }
    void Unbind() override {}

    static void Describe(TypeDescription<PrizeShopInfoScreen> type) {
        type.Base<AbstractBindableComponent>()
            .Fields<&PrizeShopInfoScreen::firstTryText, &PrizeShopInfoScreen::secondTryText>();
    }

private:
    Ref<Label> firstTryText, secondTryText;
};
DESCRIBED_TYPE(PrizeShopInfoScreen, "Tarrowby.PrizeShopInfoScreen")

}
