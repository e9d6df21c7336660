#pragma once

#include <doctest/doctest.h>

#include "app/GameManagerScript.h"
#include "playerdata/UserManagerScript.h"
#include "shared/Precompiled.h"
