#pragma once

#include <cstdint>
#include <string>

namespace Hostside {
class ClipPlayer;
}

// The components that other features put on the offer of more moves.
namespace Tarrowby {

class DesperateBuyUIGamePiece;

// The screens of the offer.
enum class DesperateBuyPopupState : int32_t {
    OutOfMoves,
    // After the first tap on the cross.
    AreYouSure,
    // Replaces OutOfMoves while the moves are free.
    OutOfMoves_FTUE,
    // Shows what the player would lose in a live event.
    LossAversion
};

// Shows what is at stake, both in this offer and in the question whether to leave a level.
class IDesperateBuyPopupsBannerManager {
public:
    virtual ~IDesperateBuyPopupsBannerManager() = default;
    virtual void SetupPopupStateOfBanner(DesperateBuyPopupState state) = 0;
};

// The bundle that the offer sells for money.
class IDesperateBuyBundle {
public:
    virtual ~IDesperateBuyBundle() = default;
    virtual std::string ProductId() const = 0;
    virtual std::string LayoutId() const = 0;
    // Appends the suffix to the placement in analytics.
    virtual void SetAppendPlacementID(const std::string &suffix) = 0;
    // Both may be null.
    virtual DesperateBuyUIGamePiece *PlusMovesObject() const = 0;
    virtual Hostside::ClipPlayer *Animation() const = 0;
};

}
