/*
 * Puts the toggles into one group, numbers them in the order they are found, and turns each switch
 * to on into a sound, if the tab has one, and a signal.
 */
#include "Engine/UI/Controls/TabBar.h"

#include "Engine/Sound/SoundComponents.h"
#include "Foundation/Describe.h"

namespace Norvex {

void TabBar::Describe(TypeDescription<TabBar> type) { type.Base<Component>(); }
DESCRIBED_TYPE(TabBar, "Norvex.TabBar")

void TabBar::OnStart() {
    ToggleGroup *group = GetOrAddComponent<ToggleGroup>();
    int32_t number = 0;
    for (Toggle *tab : GetComponentsInChildren<Toggle>(true)) {
        tab->SetGroup(group);
        tab->ValueChanged.Add({this, [this, tab, own = number++](bool isOn) {
                                   // The tab that goes off also reports a change, which must not
                                   // count as a choice.
                                   if (isOn)
                                       OnChosen(*tab, own);
                               }});
    }
}

void TabBar::OnChosen(const Toggle &tab, int32_t number) {
    if (PlaySoundClip *sound = tab.GetComponent<PlaySoundClip>())
        sound->Play();
    Chosen.Raise(number);
}

}
