// Gives the lower folders what they ask of the sign-up. The app calls it when it starts.
#pragma once

void ConnectLogin();
