/*
 * Holds one question for the whole process and allows closing if none is live or it returns true.
 */
#include "Hostside/Window/WindowClosing.h"

#include "Foundation/ProcessState.h"

namespace Hostside {

static constinit ProcessWide<WindowClosing::Question> current;

void WindowClosing::SetQuestion(Question question) { current.Get() = std::move(question); }
bool WindowClosing::IsAllowed() { return !current.Get().IsLive() || current.Get()(); }

}
