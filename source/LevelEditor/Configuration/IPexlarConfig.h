#pragma once

#include "Foundation/Describe.h"

#include <optional>
#include <vector>

namespace Norvex {
class GenericAbstractDataEditor;
}

namespace LevelEditor {

// The editor for values of a type that isn't built in.
struct CustomGenericDataEditorInfo {
    std::string valueTypeName;
    Ref<Norvex::GenericAbstractDataEditor> editorTemplate;
    int32_t preferredHeight = 0;

    static void Describe(TypeDescription<CustomGenericDataEditorInfo> type);
};

// The interface of the workbench's configuration for directories that can't include PexlarConfig.
class IPexlarConfig {
public:
    // The configuration in use, or null.
    static IPexlarConfig *Current();
    virtual ~IPexlarConfig() = default;

    // Shows the message for a few seconds.
    virtual void ShowNotify(std::string_view message) = 0;
    // Hooks name their classes by short keys. FindHookClass returns the full name for a key, and HookClassKeys the keys
    // that designers may choose.
    virtual std::optional<std::string> FindHookClass(std::string_view key) const = 0;
    virtual std::vector<std::string> HookClassKeys() const = 0;
    // Returns the custom editor for values of this type; null if there is none.
    virtual const CustomGenericDataEditorInfo *FindDataEditor(std::string_view valueTypeName) const = 0;
};

}
