#pragma once

/// A group of fifty students, while it is scrolled.
void measureGroups();
