#pragma once

/// The server with 500 devices on loopback, and the frames of an app whose server doesn't answer.
void measureServing();
