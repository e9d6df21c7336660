#pragma once

#include <functional>
#include <string>

#include "app/road/KelvaroNotificationManagerScript.h"

// What a person is asked or told, over whatever is open.

namespace Kelvaro {

/// `action` waits behind the scene's gate, which keeps children from what is for parents. Without a gate
/// nobody gets by.
void askParent(std::function<void()> action);

/// With "Ok", also over a screen that comes meanwhile.
void tell(const std::string& text);

/// With "Ok" for `action`, and "Cancel"; both can be given other words.
KelvaroNotificationManagerScript& askFirst(const std::string& text, std::function<void()> action,
                                           std::function<void()> otherwise = {});

}  // namespace Kelvaro
