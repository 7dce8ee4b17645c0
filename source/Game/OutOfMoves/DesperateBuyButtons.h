#pragma once

#include "Game/Boosters/DesperateBuyUIGamePiece.h"
#include "Game/OutOfMoves/IDesperateBuyManager.h"

#include "Hostside/Canvas/Selectable.h"

// The two buttons of the offer that give more moves: one for coins, one for a video. Each also shows what it gives.
namespace Tarrowby {

class ButtonStateController;
class DesperateBuyPopupViewSetter;

// Sells moves for coins.
class DesperateBuyButton final : public Component {
public:
    static constexpr std::string_view PLAY_ON_VIDEO = "play_on_video";
    static constexpr std::string_view X_PERCENT_OFF = "happy_hour_price_text";
    static constexpr std::string_view FREE = "exclusive_ad_booster_button";

    // How bonus moves may be shown.
    struct AdditionOptions {
        bool canPlayAdditionAnim = false;
        // Whether the shown number of moves counts up by the bonus in a short animation. onShortDBAddComplete is called
        // after it.
        bool useShortDBAddSequence = false;
        bool useShortDBAddVfx2 = false;
        Action onShortDBAddComplete;
    };
    struct Addition {
        bool canShowAddMovesAnim = false;
        // The piece to which the bonus moves fly. Until they arrive, it shows the number of moves without the bonus.
        Ref<DesperateBuyUIGamePiece> additionAnimationTarget;
    };

    Addition Setup(int32_t tierIndex, int32_t coinsAtStart, const AdditionOptions &options);
    void Cleanup();
    void OnClick();
    DesperateBuyUIGamePiece &InstantiateDbGamePiece(const Norvex::RewardModel &reward);

    static void Describe(TypeDescription<DesperateBuyButton> type);

private:
    DesperateBuyUIGamePiece &ShowPiece(size_t index, const Norvex::RewardModel &reward);
    IDesperateBuyManager::DisplayData GetDisplayData() const;
    void ShowPrice(const IDesperateBuyManager::DisplayData &data);

    Ref<Transform> gamePieceContainer;
    Ref<DesperateBuyUIGamePiece> gamePieceTemplate;
    Ref<Label> buttonText;
    // In a sale this is the usual price, crossed out.
    Ref<Label> costText;
    Ref<ButtonStateController> buttonStateController;
    Ref<SceneObject> saleCrossout;
    Ref<SceneObject> saleTag;
    Ref<Label> saleTagText;
    Ref<SceneObject> discountBadge;
    Ref<Label> discountBadgeText;
    Ref<DesperateBuyPopupViewSetter> viewSetter;

    std::vector<Ref<DesperateBuyUIGamePiece>> gamePieces;
    int32_t shownTier = 0, shownForCoins = 0, shownCost = 0;
};

// Gives moves for a video.
class DesperateBuyAdButton final : public Component {
public:
    // Shows the rewards that give moves, as many as the button has room for; nullopt hides the button.
    void Setup(const std::optional<Norvex::RewardModels> &rewards);
    void Hide();
    void SetInteractable(bool is) { button->SetInteractable(is); }

    static void Describe(TypeDescription<DesperateBuyAdButton> type);

private:
    Ref<Button> button;
    std::vector<Ref<DesperateBuyUIGamePiece>> boosters;
};

}
