#pragma once

#include <cstdint>
#include <string_view>

namespace MatchGame {

// What the player did on the board of this level, as the game counts it. Unknown names have a count of 0.
class IBoardStatsCollector {
public:
    // Stands for all variants together, in place of a variant's name.
    static constexpr std::string_view AnyVariant = "AnyVariant";

    virtual ~IBoardStatsCollector() = default;

    // How many blocks with this name have broken. blockName can also be a tag, if the game's settings ask for its
    // count.
    virtual int32_t GetBlocksCollectedByName(std::string_view blockName, std::string_view variantName) const = 0;
    virtual int32_t GetBlocksSpawnedByName(std::string_view blockName, std::string_view variantName) const = 0;
    virtual int32_t GetBlocksTappedByName(std::string_view blockName, std::string_view variantName) const = 0;
    virtual int32_t GetDooberCollectedByName(std::string_view objectName) const = 0;
    // comboName consists of the names of the two blocks in alphabetical order, without a separator.
    virtual int32_t GetCombosByName(std::string_view comboName) const = 0;
    virtual int32_t GetNumBreakersCollected() const = 0;
    // How many tutorials have ended.
    virtual int32_t TutorialsShown() const { return 0; }
    virtual int32_t TappablesTapped() const = 0;
    virtual int32_t CombosMade() const = 0;
    virtual int32_t MatchesMade() const = 0;
    virtual int32_t MatchSquaresMade() const = 0;
    virtual int32_t Match4sMade() const = 0;
    virtual int32_t MatchTLsMade() const = 0;
    virtual int32_t Match5sMade() const = 0;
    // How many of the blocks that count as explosive have broken.
    virtual int32_t Explosiveness() const = 0;

    // Called when a power has been used.
    virtual void OnPower(std::string_view powerName) = 0;
};

}
