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
    // In place of the first one while the moves are free.
    OutOfMoves_FTUE,
    // What a live event would lose.
    LossAversion
};

// Fills the place that tells what is at stake, here and on the question whether to leave a level.
class IDesperateBuyPopupsBannerManager {
public:
    virtual ~IDesperateBuyPopupsBannerManager() = default;
    virtual void SetupPopupStateOfBanner(DesperateBuyPopupState state) = 0;
};

// The product for money that stands in the offer's container.
class IDesperateBuyBundle {
public:
    virtual ~IDesperateBuyBundle() = default;
    virtual std::string ProductId() const = 0;
    virtual std::string LayoutId() const = 0;
    // Goes behind the placement that analytics are told.
    virtual void SetAppendPlacementID(const std::string &suffix) = 0;
    // Both may be none.
    virtual DesperateBuyUIGamePiece *PlusMovesObject() const = 0;
    virtual Hostside::ClipPlayer *Animation() const = 0;
};

}
