#pragma once

/// A full stage that plays, with each board open and with none.
void measureComposer();
