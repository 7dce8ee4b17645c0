/*
 * Compares the screen's width and height on each update, and acts only when the orientation has
 * changed. Turning wide saves each member's value and replaces it; turning upright puts the saved
 * values back.
 */
#include "Engine/UI/Layout/InLandscape.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Transform.h"
#include "Hostside/Window/Screen.h"

namespace Norvex {

void InLandscape::Describe(TypeDescription<InLandscape> type) { type.Base<Component>().Fields<&InLandscape::values>(); }
DESCRIBED_TYPE(InLandscape, "Norvex.InLandscape")

void InLandscape::OnUpdate() {
    const bool isWide = Screen::Width() >= Screen::Height();
    // Stores the new state and compares the old one. As isApplied starts as false, a screen that
    // starts upright changes nothing. A square screen counts as wide.
    if (std::exchange(isApplied, isWide) == isWide)
        return;
    if (isWide) {
        for (const auto &[name, value] : values)
            Replace(name, Convert<float>(value));
        return;
    }
    // Goes backwards, so that a member replaced twice gets its first value back: with 100, then
    // 1400, then 1600, it is set to 1400 and finally to 100.
    for (; !replaced.empty(); replaced.pop_back())
        replaced.back().member.Set(replaced.back().upright);
}

void InLandscape::Replace(std::string_view name, float value) {
    const size_t colon = name.find(':');
    const Transform *target = colon == name.npos ? GetTransform() : GetTransform()->Find(name.substr(0, colon));
    // "Picture:scale" gives the child "Picture" and the member "scale". Without a colon, npos + 1
    // wraps round to 0, so the whole name is the member.
    const auto member = target ? AnimatedMember::Find(*target->Host(), name.substr(colon + 1)) : AnimatedMember();
    if (!member)
        return Console::Error(Name() + " has no \"" + std::string(name) + "\" to change in landscape");
    replaced.push_back({member, member.Get()});
    member.Set(member.Spread(value));
}

}
