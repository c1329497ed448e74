% A process in steps: wear that grows by a random amount every year. Run it with the menus of
% engine-menus.txt, which tells how, on a new model. Every command must work as it stands; the comments
% give the true values.

CREATE VARIABLE BEFORE 'Wear until this year' FIXED 0
CREATE VARIABLE GROWTH 'Wear of a year' DISTRIBUTION Normal Mean-StD '0.5' '1'
CREATE VARIABLE WEAR 'Wear' FUNCTION Sum ( ONLY 'BEFORE' 'GROWTH' )

% Every year the growth is drawn anew, and the wear of the year before is where it begins.
ASSIGN DISCRETE-PROCESS RESAMPLING GROWTH ON
ASSIGN DISCRETE-PROCESS STEP-UPDATE BEFORE WEAR
ASSIGN DISCRETE-PROCESS STARTING-TIME 0
ASSIGN DISCRETE-PROCESS DURATION 9
ASSIGN DISCRETE-PROCESS TIME-STEP 1

% After t years the mean is t / 2 and the standard deviation sqrt(t): 2 and 2 after four, 4.5 and 3 after
% nine. The simulation comes near.
DEFINE ANALYSIS-OPTION SEEDS DEFAULT
DEFINE DISTRIBUTION-SIMULATION MONTE-CARLO-SIMULATION 2500
RUN DISCRETE-PROCESS DISTRIBUTION VARIABLE WEAR

% As many courses again make the same result as 5,000 at once.
RUN RESTART
PRINT RESULT ALL
