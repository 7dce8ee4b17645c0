/*
 * Plays three logging parts through a PVPAnimationSequence to show in what order they start, when
 * they are told they are over, and what happens when a part is stuck or the run is stopped. The
 * parts share one static log, which the fixture's destructor clears so that no test sees another's
 * entries.
 */
#include "Game/Player/PlayerFixture.h"

#include "Game/EventKit/Pvp/PVPAnimationSequence.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {
namespace {

// A component that logs its calls, and whose animation takes as many frames as its priority.
struct AnimatedPart : PVPPopupComponent, IPVPAnimatingComponent {
    Routine ProcessAnimations(Action onAnimComplete) override {
        log += Format("{0} begins, ", Name());
        for (int frame = 0; frame < priority; ++frame)
            co_await NextFrame();
        if (!isStuck)
            onAnimComplete();
    }
    void AnimationsComplete() override { log += Format("{0} is over, ", Name()); }
    void CancelAnimations() override {}
    int32_t animPriority() const override { return priority; }
    static void Describe(TypeDescription<AnimatedPart> type) { type.Base<PVPPopupComponent>(); }

    static inline std::string log;
    int32_t priority = 0;
    bool isStuck = false;
};
DESCRIBED_TYPE(AnimatedPart, "Tarrowby.AnimatedPart")

struct PVPAnimationTest : PlayerTest {
    ~PVPAnimationTest() override { AnimatedPart::log.clear(); }

    AnimatedPart &Add(std::string_view name, int32_t priority) {
        auto *part = SceneObject::New(name, driver->GetTransform())->AddComponent<AnimatedPart>();
        part->priority = priority;
        return *part;
    }

    PVPComponentDriver *driver = SceneObject::New("Popup")->AddComponent<PVPComponentDriver>();
};

TEST_F(PVPAnimationTest, PartsPlayByTheirPriorityAndAStuckOneHoldsNobodyUpForLong) {
    Add("crowns", 1);
    Add("rows", 3);
    Add("prizes", 1).isStuck = true;
    PVPAnimationSequence sequence;
    bool isOver = false;
    sequence.Play(*driver, [&] { isOver = true; });
    Step(10);
    // The highest priority plays first and alone; the two parts with priority 1 then begin
    // together. Crowns needs just one frame, but it isn't told it is over while prizes, which has
    // the same priority, is still stuck.
    EXPECT_EQ(AnimatedPart::log, "rows begins, rows is over, crowns begins, prizes begins, ");
    EXPECT_FALSE(isOver);
    Step(620);
    EXPECT_EQ(std::exchange(AnimatedPart::log, {}),
              "rows begins, rows is over, crowns begins, prizes begins, crowns is over, prizes is over, ");
    EXPECT_TRUE(isOver);
    EXPECT_EQ(TakeErrors().size(), 1u);

    sequence.Play(*driver, [&] { isOver = false; });
    sequence.Stop();
    Step(10);
    // Stop has to drop the callback: if it still ran, isOver would be false.
    EXPECT_TRUE(isOver);
}

}
}
