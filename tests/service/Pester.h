#pragma once

#include <cstdint>
#include <functional>

/// Starts a server on loopback and sends it requests that are made up, twisted, cut or far too large, as
/// nobody, as a teacher and as a student, for as long as `goesOn` says. Gives how many it has sent.
///
/// Throws where one isn't refused properly, where the server stops serving or doesn't end cleanly, where a
/// bystander's data has changed, and where the server has logged anything.
long pesterServer(std::uint64_t seed, const std::function<bool(long sent)>& goesOn);
