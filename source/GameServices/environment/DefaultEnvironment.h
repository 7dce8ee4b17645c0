#pragma once

#include "Foundation/Types.h"
#include "GameServices/environment/Environment.h"

namespace gs::environment {

// Holds the startup information, which is set once. Setting it again, or reading it before, throws an APIError.
class DefaultEnvironment : public Environment {
public:
    static void Describe(TypeDescription<DefaultEnvironment> type);

    void Init(const Dictionary &info) override;
    const Dictionary &StartupInfo() const override;
    OptionalText Qualify(const OptionalText &name) const override;
    std::filesystem::path QualifyPath(const std::filesystem::path &path) const override;
    std::string QualifyMessage(std::string_view message) const override;

private:
    Dictionary startupInfo = nullptr;
    OptionalText identifier;
};

}
