#pragma once

#include "Game/Player/PlayerFixture.h"

#include "Hostside/Frames/SteppedTime.h"

namespace Tarrowby {

// For claims that must be paid exactly once, whenever the game is killed.
struct KilledGameTest : PlayerTest {
    // Only what has reached the disk remains.
    void Kill() {
        const std::filesystem::path saved = data.string() + "-killed";
        std::filesystem::copy(data, saved, std::filesystem::copy_options::recursive);
        End();
        std::filesystem::remove_all(data);
        std::filesystem::rename(saved, data);
        Start();
    }
    // Kills the game before and after the claim has reached the disk.
    void ExpectOnePayment(int32_t coins, const Action &claimWhatIsDue) {
        // With stepped time, a change is on the disk within three frames.
        const SteppedTime time(clock.UtcNow());
        Restart();
        const int32_t before = Balance();
        claimWhatIsDue();
        EXPECT_EQ(Balance(), before + coins);
        Kill();
        EXPECT_EQ(Balance(), before);
        claimWhatIsDue();
        Step(3);
        Kill();
        EXPECT_EQ(Balance(), before + coins);
        claimWhatIsDue();
        EXPECT_EQ(Balance(), before + coins);
    }
    int32_t Balance() { return Get<Inventory>().GetCurrency("Coins")->Quantity(); }
};

}
