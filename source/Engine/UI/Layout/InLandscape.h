#pragma once

#include "Foundation/Value.h"
#include "Hostside/Animation/AnimatedMember.h"

#include <vector>

namespace Norvex {

// Sets other values on a wide screen, so that one file can be used for both orientations:
//
//     "InLandscape": { "values": { "sizeDelta.x": 1400, "VerticalLayoutGroup.enabled": false, "Picture:scale": 0.8 } }
//
// Members are named as in animation clips; those of a child have its path before them. Values are numbers or bools.
// They apply from the first frame on, and in portrait orientation the original values are restored.
class InLandscape final : public Component {
public:
    static void Describe(TypeDescription<InLandscape> type);

private:
    struct Replaced {
        AnimatedMember member;
        Numbers upright;
    };

    void OnEnabled() override { OnUpdate(); }
    void OnUpdate() override;
    void Replace(std::string_view name, float value);

    Dictionary values;

    bool isApplied = false;
    std::vector<Replaced> replaced;
};

}
