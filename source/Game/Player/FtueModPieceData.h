#pragma once

#include "Game/Player/StoredKey.h"

#include "Engine/State/UntypedDictionaryWrapper.h"

// Counts how often the player leaves special pieces untapped, so that the guide can explain such a piece again. The
// guide's model saves the counts with its state.
namespace Tarrowby {

// Counts for each kind of special piece how often the player has left it untapped. One subclass counts level attempts,
// the other single pieces.
class FtueModPieceCounts : public Norvex::AbstractUntypedDictionaryWrapper {
public:
    STORED_KEY(Bee, "Bee", int32_t, 0, WriteBack);
    STORED_KEY(BombBreaker, "BombBreaker", int32_t, 0, WriteBack);
    STORED_KEY(RainbowCake, "RainbowCake", int32_t, 0, WriteBack);
    STORED_KEY(LineBreaker, "LineBreaker", int32_t, 0, WriteBack);

protected:
    using AbstractUntypedDictionaryWrapper::AbstractUntypedDictionaryWrapper;
};

// For each kind of piece, the number of attempts in a row in which the player tapped none.
class WendalFtueModPieceLevelAttemptData final : public FtueModPieceCounts {
public:
    explicit WendalFtueModPieceLevelAttemptData(const Dictionary &dictionary)
        : FtueModPieceCounts(dictionary, "levelAttemptTappable") {}
};

// For each kind of piece, how many have appeared and were not tapped.
class WendalFtueModPieceNoTapData final : public FtueModPieceCounts {
public:
    explicit WendalFtueModPieceNoTapData(const Dictionary &dictionary)
        : FtueModPieceCounts(dictionary, "noTapTappable") {}
};

}
