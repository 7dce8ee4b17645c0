#pragma once

#include "Foundation/Describe.h"

#include <optional>
#include <vector>

namespace Norvex {
class GenericAbstractDataEditor;
}

namespace LevelEditor {

// Edits the values of a type that isn't built in.
struct CustomGenericDataEditorInfo {
    std::string valueTypeName;
    Ref<Norvex::GenericAbstractDataEditor> editorTemplate;
    int32_t preferredHeight = 0;

    static void Describe(TypeDescription<CustomGenericDataEditorInfo> type);
};

// The workbench's configuration, as the floors below it know it.
class IPexlarConfig {
public:
    // The one in use, or none.
    static IPexlarConfig *Current();
    virtual ~IPexlarConfig() = default;

    // For a few seconds.
    virtual void ShowNotify(std::string_view message) = 0;
    // Classes with hooks have a key each. The full name of one, and the keys that designers may choose.
    virtual std::optional<std::string> FindHookClass(std::string_view key) const = 0;
    virtual std::vector<std::string> HookClassKeys() const = 0;
    // None for other types.
    virtual const CustomGenericDataEditorInfo *FindDataEditor(std::string_view valueTypeName) const = 0;
};

}
