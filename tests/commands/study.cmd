% frame: examples/jacket.frame study
% run: /NAME=study /FORCED-EXIT /COMMAND-FILE=examples/study.cmd
